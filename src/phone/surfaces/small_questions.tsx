/*
 * Holds the short questions that fit on one `SystemCard`. Each component reads what is asked from
 * `question.ask` and ends it by `answer` with a result or by `dismiss` without one. Where a step
 * can be called off, such as the file dialog or the computer's share sheet, the card stays so that
 * another way can be tried.
 */
import { CameraOff, Copy, Mail, PackageCheck, Share2 } from 'lucide-react';
import { useRef } from 'react';
import { Icon } from '@/kit/widgets/icon';
import { SystemCard } from '../system_card';
import type { SurfaceProps } from '../system_question';
import { chooseFiles } from './choose_files';
import { permissionWords } from './permissions';
import styles from './small_questions.module.css';

/**
 * The card gets no `onDismiss`, so a tap beside it does nothing and one of the two buttons must be
 * pressed. `again` changes only the text, not the answers.
 */
export function PermissionQuestion({ question }: SurfaceProps<'permission'>) {
  const { name, again } = question.ask;
  const { icon, ask } = permissionWords[name];
  return (
    <SystemCard
      icon={icon}
      title={ask}
      text={again ? '再次拒绝后不会再询问，可在系统设置中更改。' : undefined}
      actions={[
        { label: '拒绝', press: () => question.answer('denied') },
        { label: '允许', press: () => question.answer('granted') },
      ]}
    />
  );
}

export function ShareQuestion({ phone, question }: SurfaceProps<'share'>) {
  const { text, subject } = question.ask;
  // A failed copy also ends the question, with false.
  const copy = () =>
    phone.copy(text).then(
      () => question.answer(true),
      () => question.answer(false),
    );
  // Encoding keeps the shared text inside its own field: `a&b` becomes `a%26b`, where a bare `&`
  // would begin another mail field.
  const mail = `mailto:?subject=${encodeURIComponent(subject ?? '')}&body=${encodeURIComponent(text)}`;
  const targets = [
    { icon: Copy, label: '复制', press: copy },
    { icon: Mail, label: '邮件', press: () => void phone.openOutside(mail).then(question.answer) },
  ];
  // The computer's own sheet, where it has one.
  if (typeof navigator.share === 'function')
    targets.push({
      icon: Share2,
      label: '更多',
      // The promise is rejected when the user closes the sheet, among other reasons. Nothing is
      // answered then, and the card's other targets remain usable.
      press: () =>
        navigator.share({ text, title: subject }).then(
          () => question.answer(true),
          () => {},
        ),
    });
  return (
    <SystemCard title="分享" onDismiss={question.dismiss} actions={[{ label: '取消', press: question.dismiss }]}>
      <div className={styles.text}>
        <div>{text}</div>
      </div>
      <div className={styles.targets}>
        {targets.map(({ icon, label, press }) => (
          <button type="button" key={label} onClick={press}>
            <span>
              <Icon of={icon} size={24} />
            </span>
            {label}
          </button>
        ))}
      </div>
    </SystemCard>
  );
}

/**
 * Answers with the first chosen file; closing the dialog without one leaves the card open.
 */
export function CameraFileQuestion({ question }: SurfaceProps<'camera_file'>) {
  const choose = () => void chooseFiles(question.ask.accept).then(([file]) => file && question.answer(file));
  return (
    <SystemCard
      icon={CameraOff}
      title="没有找到摄像头"
      text="可以选择一张图片或一段视频，作为镜头前的画面。"
      onDismiss={question.dismiss}
      actions={[
        { label: '取消', press: question.dismiss },
        { label: '选择文件', press: choose },
      ]}
    />
  );
}

/**
 * Both the button and a tap beside the card dismiss; no answer is ever given. Only the last part
 * of the path is shown, so `/a/b.apk` reads `b.apk`.
 */
export function InstallQuestion({ question }: SurfaceProps<'install'>) {
  return (
    <SystemCard
      icon={PackageCheck}
      title="已收到安装包"
      text={`${question.ask.path.split('/').at(-1)}。在电脑上运行的云帆不安装手机应用，请更新程序本身。`}
      onDismiss={question.dismiss}
      actions={[{ label: '知道了', press: question.dismiss }]}
    />
  );
}

export function PageQuestion({ question }: SurfaceProps<'page'>) {
  const { kind, text, value } = question.ask;
  const field = useRef<HTMLInputElement>(null);
  // The input is uncontrolled and read only now. It exists only for a prompt; for other kinds the
  // ref is null and the answer is an empty text, which still differs from dismissing.
  const confirm = () => question.answer(field.current?.value ?? '');
  // An alert has nothing to refuse, so it gets one button, though a tap beside the card still
  // dismisses it.
  return (
    <SystemCard
      title={text || '网页消息'}
      onDismiss={question.dismiss}
      actions={[
        ...(kind === 'alert' ? [] : [{ label: '取消', press: question.dismiss }]),
        { label: '确定', press: confirm },
      ]}
    >
      {kind === 'prompt' && <input ref={field} className={styles.field} defaultValue={value} aria-label={text} />}
    </SystemCard>
  );
}
