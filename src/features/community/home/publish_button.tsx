import { PenLine } from 'lucide-react';
import { useErrand } from '@/core/router/errand';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { writeThread } from '@/shared/threads/publishing';
import styles from './publish_button.module.css';

export function CommunityPublishButton() {
  const errand = useErrand();
  return (
    <Button size="middle" busy={errand.value} className={styles.publish} onClick={() => void writeThread(errand)}>
      {!errand.value && <Icon of={PenLine} size={18} />}
      发布
    </Button>
  );
}
