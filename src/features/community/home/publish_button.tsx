import { PenLine } from 'lucide-react';
import { useState } from 'react';
import { SessionStore } from '@/core/globals/session_store';
import { navigator } from '@/core/router/navigator';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { KxDialog } from '@/shared/dialogs/kx_dialog';
import { Button } from '@/shared/widgets/button';
import { Icon } from '@/shared/widgets/icon';
import styles from './publish_button.module.css';

const unlimitedFrom = 3;

export const offerPublishing = (): void =>
  void KxDialog.showCustomDialog(() => void navigator.push('/my/vip'), {
    text: '需要更高等级VIP才能发布动态',
    yes: '去开通',
  });

/** Asks the service what is left of today; whoever may not post is told why. */
export async function mayPostToday(): Promise<boolean> {
  const isUpToDate = await UserSessionService.updateUserPermission();
  const { can_post, is_loaded } = SessionStore.userPermission;
  if (can_post !== 0) return true;
  const level = BlocObj.user.currentUser?.vip_level ?? 0;
  if (!isUpToDate && !is_loaded) KxDialog.alert('发布权限同步失败，请稍后重试');
  else if (level >= unlimitedFrom) KxDialog.alert('今日发布次数已用完，请明日再来');
  else offerPublishing();
  return false;
}

async function publishToday(): Promise<void> {
  if (!UserSessionService.checkLogin(() => void publishToday())) return;
  if (await mayPostToday()) void navigator.push('/thread_edit');
}

interface PublishButtonProps {
  /** What a tap does, where other rules hold. */
  publish?: () => Promise<void> | void;
}

export function CommunityPublishButton({ publish = publishToday }: PublishButtonProps) {
  const [busy, setBusy] = useState(false);
  const press = () => {
    setBusy(true);
    void Promise.resolve(publish()).finally(() => setBusy(false));
  };
  return (
    <Button size="middle" busy={busy} className={styles.publish} onClick={press}>
      {!busy && <Icon of={PenLine} size={18} />}
      发布
    </Button>
  );
}
