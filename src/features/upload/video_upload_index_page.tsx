/*
 * Lets a member start publishing a video: it shows how many uploads of each kind are left today
 * and offers the camera or the gallery as the source. A picked film goes to the upload route by
 * its path; once that push settles, the picked file is forgotten and the permissions are fetched
 * again, so the counts here follow what has just been published. The counts come from the session
 * store and the level from the user state, and the allowance card watches both.
 */
import {
  BadgeCheck,
  Camera,
  ChevronRight,
  Clapperboard,
  Clock,
  Crown,
  FolderOpen,
  HardDrive,
  Lightbulb,
  type LucideIcon,
  Smartphone,
  Sparkles,
  UserRound,
} from 'lucide-react';
import { type CSSProperties, useEffect } from 'react';
import { SessionStore } from '@/core/globals/session_store';
import { navigator } from '@/core/router/navigator';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { useStore } from '@/core/state/use_store';
import { useWatched } from '@/core/state/watched';
import { PickedFiles } from '@/kit/pictures/picked_files';
import { Icon } from '@/kit/widgets/icon';
import { Later } from '@/kit/widgets/later';
import { Card, Heading } from '@/kit/widgets/rows';
import { BarAction, Scaffold } from '@/kit/widgets/scaffold';
import styles from './video_upload_index_page.module.css';

/**
 * In seconds. The camera gets it as its limit, and the button's text divides it by 60, so 120
 * reads as 2分钟; a value that is no multiple of 60 would print a fraction.
 */
const longestRecording = 120;
/** Videos of each kind that a member of this level may publish on one day. */
const quotas: Readonly<Record<number, number>> = { 2: 4, 3: 6, 4: 10 };
/**
 * Covers signed-in members whose level the table does not name: level 0 or 1 gets 3, level 2 gets
 * 4.
 */
const usualQuota = 3;

const reading = '正在读取视频\n视频文件较大时可能需要较长时间\n请耐心等待...';

async function pick(source: 'camera' | 'gallery'): Promise<void> {
  // Only the camera is given a limit on length; a film from the gallery may be longer and goes on
  // to the upload page all the same.
  const film = await (source === 'camera'
    ? PickedFiles.video({ source, maxSeconds: longestRecording }, { failure: '视频拍摄失败' })
    : PickedFiles.video({ source }, { loading: reading, failure: '视频选择失败' }));
  // Without a film nothing has changed, so neither the upload page opens nor the permissions are
  // fetched again.
  if (!film) return;
  // The upload page plays and sends the film from this path, so it must not be forgotten before
  // the push settles. `finally` forgets it after a rejected push too, though the rejection then
  // skips the refresh below.
  await navigator.push('/upload/upload', { videoFileName: film.path }).finally(() => PickedFiles.forget(film));
  await UserSessionService.updateUserPermission();
}

const openEarnings = () => {
  if (UserSessionService.checkLogin(openEarnings)) void navigator.push('/my/video_paid');
};

/** Where the publishing of a video begins: what is left of today, and where the film comes from. */
export function VideoUploadIndexPage() {
  // `void` turns the promise into undefined; React would otherwise take the returned value for a
  // cleanup function.
  useEffect(() => void UserSessionService.updateUserPermission(), []);
  return (
    <Scaffold account title="发布视频" leave="cross" actions={<BarAction onPress={openEarnings}>收益</BarAction>}>
      <div className={styles.page}>
        <header className={styles.hello}>
          <h2>
            Hi，<b>开启创作之旅</b>
          </h2>
          <p>上传优质视频，获取丰厚收益</p>
        </header>
        <Allowance />
        <Heading>选择上传方式</Heading>
        <Way
          icon={Camera}
          title="拍摄视频"
          text={`使用摄像头拍摄，最长${longestRecording / 60}分钟`}
          isFirst
          onPress={() => void pick('camera')}
        />
        <Way icon={FolderOpen} title="从相册选择" text="从本地相册选择视频文件" onPress={() => void pick('gallery')} />
        <Later>
          <Guide />
        </Later>
      </div>
    </Scaffold>
  );
}

function Allowance() {
  const { isLogin, level } = useStore(BlocObj.user, ({ isLogin, user }) => ({ isLogin, level: user?.vip_level ?? 0 }));
  const rights = useWatched(SessionStore, ({ userPermission }) => userPermission);
  const quota = isLogin ? (quotas[level] ?? usualQuota) : undefined;
  // Holds the numbers back until the permissions have arrived, so the card shows `--` and not a
  // count that might read as used up.
  const left = (count: number) => (rights.is_loaded ? count : undefined);
  return (
    <Card className={styles.allowance}>
      <header>
        <span>
          <Icon of={level > 0 ? Crown : UserRound} size={22} />
        </span>
        <p>
          <b>{level > 0 ? UserSessionService.vipInfo() : isLogin ? '普通用户' : '还没有连上您的账号'}</b>
          {UserSessionService.isVip()
            ? '享受会员专属权益'
            : isLogin
              ? '升级会员获取更多发布次数'
              : '连上后显示您的发布次数'}
        </p>
        {isLogin && level === 0 && <i>升级</i>}
      </header>
      <div>
        <Left icon={Clapperboard} label="长视频" left={left(rights.can_upload_free_long)} quota={quota} />
        <Left icon={Smartphone} label="短视频" left={left(rights.can_upload_free_short)} quota={quota} />
      </div>
    </Card>
  );
}

interface LeftProps {
  icon: LucideIcon;
  label: string;
  /** Both undefined until they are known. */
  left: number | undefined;
  quota: number | undefined;
}

/**
 * The bar is filled by the share already used: 1 left of 4 gives 1 - 1/4 = 0.75. More left than
 * the quota, say 5 of 4, would give -0.25 and is raised to 0. An unknown count or a quota of 0
 * also gives 0, which avoids dividing by zero.
 */
const Left = ({ icon, label, left, quota }: LeftProps) => (
  <section aria-label={`${label}今日剩余`}>
    <p>
      <Icon of={icon} size={15} />
      {label}
    </p>
    <p className={left ? styles.some : ''}>
      <b>{left ?? '--'}</b> / {quota ?? '--'}
    </p>
    <i style={{ '--used': quota && left !== undefined ? Math.max(0, 1 - left / quota) : 0 } as CSSProperties} />
  </section>
);

interface WayProps {
  icon: LucideIcon;
  title: string;
  text: string;
  isFirst?: boolean;
  onPress: () => void;
}

const Way = ({ icon, title, text, isFirst, onPress }: WayProps) => (
  <button type="button" className={`${styles.way} ${isFirst ? styles.first : ''}`} onClick={onPress}>
    <span>
      <Icon of={icon} size={24} />
    </span>
    <p>
      <b>{title}</b>
      {text}
    </p>
    <Icon of={ChevronRight} size={18} />
  </button>
);

/**
 * `as const` keeps each entry a pair of icon and text for the destructuring in `Guide`. The texts
 * are the keys of the rows there, so they must differ.
 */
const advice = [
  [Clock, '视频时长建议15秒-2小时'],
  [HardDrive, '文件大小建议不超过500MB'],
  [Sparkles, '高质量内容更容易获得推荐'],
  [BadgeCheck, '原创内容审核通过率更高'],
] as const;

const Guide = () => (
  <Card className={styles.guide}>
    <h3>
      <Icon of={Lightbulb} size={18} />
      创作指南
    </h3>
    <ul>
      {advice.map(([icon, text]) => (
        <li key={text}>
          <Icon of={icon} size={15} />
          {text}
        </li>
      ))}
    </ul>
  </Card>
);
