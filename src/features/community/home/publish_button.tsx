/*
 * Shows the button that starts writing a post. The button and writeThread share one errand:
 * writeThread is handed it on a tap, and its value makes the button busy.
 */
import { PenLine } from 'lucide-react';
import { useRef } from 'react';
import { useErrand } from '@/core/router/errand';
import { ScaleInWidget } from '@/kit/animation/entrance';
import { useFloating } from '@/kit/visibility/use_floating';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { writeThread } from '@/shared/threads/publishing';
import styles from './publish_button.module.css';

/** Floats over a page at the height that the class gives it. */
export function CommunityPublishButton({ className }: { className?: string }) {
  const errand = useErrand();
  const place = useRef<HTMLDivElement>(null);
  // Finds the wrapper through the ref and answers with a class and an inert flag. Both go on that
  // wrapper, so while inert is set the button inside takes neither focus nor taps.
  const floating = useFloating(place);
  return (
    <div ref={place} inert={floating.inert} className={`${styles.place} ${floating.className} ${className}`}>
      <ScaleInWidget delay={500}>
        <Button size="middle" busy={errand.value} className={styles.publish} onClick={() => void writeThread(errand)}>
          <Icon of={PenLine} size={18} />
          发布
        </Button>
      </ScaleInWidget>
    </div>
  );
}
