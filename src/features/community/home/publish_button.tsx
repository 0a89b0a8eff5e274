import { PenLine } from 'lucide-react';
import { useState } from 'react';
import { navigator } from '@/core/router/navigator';
import { UserSessionService } from '@/core/services/user_session_service';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { mayPostToday } from '@/shared/threads/publishing';
import styles from './publish_button.module.css';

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
