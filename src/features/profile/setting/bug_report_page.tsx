/*
 * Shows a form on which the user picks a kind of feedback, describes it and sends it off. The
 * chosen kind and the text are the page's own state: the text feeds the character counter, the
 * send button and the question asked before leaving. Submitting runs under a loading dialog; a
 * failure leaves the form as it was with a toast, while a success puts a thank-you page in its
 * place.
 */
import { Bug, CircleQuestionMark, Gauge, Headset, Lightbulb, type LucideIcon, PenLine, Send, Zap } from 'lucide-react';
import { type CSSProperties, useCallback, useState } from 'react';
import { useEntry } from '@/core/router/page';
import { OtherAPI } from '@/core/services/api/api_other';
import { countCharacters } from '@/domain/characters';
import { runWithLoading } from '@/kit/dialogs/loading_dialog';
import { useAskBeforeLeaving } from '@/kit/forms/ask_before_leaving';
import { TextArea } from '@/kit/forms/text_area';
import { ToastService } from '@/kit/toast/toast_service';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Card } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import styles from './bug_report_page.module.css';

/**
 * The type goes to the service and the label goes into the text, so the two must stay paired. Type
 * 0 is a real choice, so a check for a falsy type would lose the last entry.
 */
const kinds: readonly { type: number; label: string; icon: LucideIcon; hue: string }[] = [
  { type: 1, label: '功能异常', icon: Bug, hue: 'var(--brand-text)' },
  { type: 2, label: '性能问题', icon: Gauge, hue: 'var(--wait)' },
  { type: 3, label: '功能建议', icon: Lightbulb, hue: 'var(--calm)' },
  { type: 0, label: '其他问题', icon: CircleQuestionMark, hue: 'var(--play)' },
];

/**
 * The texts serve as React keys in the list below, so no two may be alike.
 */
const tips: readonly { icon: LucideIcon; text: string }[] = [
  { icon: PenLine, text: '描述越详细，我们处理问题的效率越高' },
  { icon: Zap, text: '我们会尽快处理您的反馈' },
  { icon: Headset, text: '紧急问题请联系在线客服获得即时帮助' },
];

/**
 * A placeholder only: it is never part of the text that is sent, and an untouched form still
 * counts as empty.
 */
const hint = '请详细描述您遇到的问题或建议，例如：\n• 视频播放时出现卡顿\n• 某个按钮点击无反应\n• 希望增加某某功能';
/**
 * Given to both the counter and the text area, so the number on display and the limit of the field
 * change together.
 */
const longest = 500;

export function BugReportPage() {
  const entry = useEntry();
  // The first kind is chosen from the start, so a report always has a type. The state holds the
  // entry itself, which lets the radio buttons compare by identity with the fixed list above.
  const [chosen, setChosen] = useState(kinds[0]!);
  const [text, setText] = useState('');

  // Nothing but spaces or line breaks is not worth a question. The callback is renewed with the
  // text, since an older one would go on judging what was typed before.
  useAskBeforeLeaving(useCallback(() => text.trim() !== '', [text]));

  const submit = async () => {
    const { type, label } = chosen;
    // The label is written in front of the user's words: the text 卡顿 under the second kind is sent
    // as 【性能问题】卡顿 with type 2. The prefix is added after the counter has measured the text, so it
    // is not part of the number shown.
    const { code, error } = await runWithLoading('提交中...', () => OtherAPI.bugReport(`【${label}】${text}`, type));
    // The service's own reason is added when there is one. The typed text stays in the state, so
    // the user can try again.
    if (code !== 1) return ToastService.error(error ? `提交失败，${error}` : '提交失败');
    // The page may have been left while the request ran, and then there is nothing to replace.
    if (entry.isOpen)
      entry.replace('/success', { title: '提交成功', content: '感谢您的反馈，我们将尽快处理', cancelText: '关闭' });
  };

  return (
    <Scaffold
      account
      title="意见反馈"
      footer={
        <Button wide disabled={text === ''} onClick={() => void submit()}>
          <Icon of={Send} size={18} />
          提交反馈
        </Button>
      }
    >
      <div className={styles.content}>
        <header className={styles.head}>
          <span>
            <Icon of={PenLine} size={22} />
          </span>
          <div>
            <h2>我们期待您的反馈</h2>
            <p>您的建议将帮助我们做得更好</p>
          </div>
        </header>
        <Card className={styles.panel}>
          <h3>反馈类型</h3>
          <div className={styles.kinds} role="radiogroup" aria-label="反馈类型">
            {kinds.map((kind) => (
              // biome-ignore lint/a11y/useSemanticElements: a radio of the engine's cannot look like this.
              <button
                key={kind.type}
                type="button"
                role="radio"
                aria-checked={kind === chosen}
                style={{ '--hue': kind.hue } as CSSProperties}
                onClick={() => setChosen(kind)}
              >
                <Icon of={kind.icon} size={22} />
                {kind.label}
              </button>
            ))}
          </div>
        </Card>
        <Card className={styles.panel}>
          <h3>
            问题描述
            <span>
              {countCharacters(text)}/{longest}
            </span>
          </h3>
          <TextArea label="问题描述" value={text} onChange={setText} longest={longest} rows={6} placeholder={hint} />
        </Card>
        <Card className={styles.panel}>
          <h3>温馨提示</h3>
          <ul className={styles.tips}>
            {tips.map(({ icon, text }) => (
              <li key={text}>
                <Icon of={icon} size={16} />
                {text}
              </li>
            ))}
          </ul>
        </Card>
      </div>
    </Scaffold>
  );
}
