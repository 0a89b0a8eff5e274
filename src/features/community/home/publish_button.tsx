import { PenLine } from 'lucide-react';
import { type Errand, useErrand } from '@/core/router/errand';
import { navigator } from '@/core/router/navigator';
import { UserSessionService } from '@/core/services/user_session_service';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { mayPostToday } from '@/shared/threads/publishing';
import styles from './publish_button.module.css';

async function publishToday(errand: Errand): Promise<void> {
  if (!UserSessionService.checkLogin(() => void publishToday(errand))) return;
  if (await mayPostToday(errand)) void navigator.push('/thread_edit');
}

interface PublishButtonProps {
  /** What a tap does, where other rules hold. */
  publish?: () => void;
}

export function CommunityPublishButton({ publish }: PublishButtonProps) {
  const errand = useErrand();
  const press = publish ?? (() => void publishToday(errand));
  return (
    <Button size="middle" busy={errand.value} className={styles.publish} onClick={press}>
      {!errand.value && <Icon of={PenLine} size={18} />}
      发布
    </Button>
  );
}
