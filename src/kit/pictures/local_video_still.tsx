import { type ReactNode, useEffect, useState } from 'react';
import { videoStill } from '@/core/foundation/video_still';
import { Icon } from '../widgets/icon';
import { PlayMark } from '../widgets/own_icons';
import styles from './local_video_still.module.css';

interface LocalVideoStillProps {
  /** The film's file on the phone. */
  path: string;
  /** Until the picture is there, and when there is none. */
  children?: ReactNode;
}

/** A picture out of a film that lies on the phone, under a play mark; it fills what is around it. */
export function LocalVideoStill({ path, children }: LocalVideoStillProps) {
  const [still, setStill] = useState<{ path: string; address: string | undefined }>();
  useEffect(() => {
    let isWanted = true;
    void videoStill(path).then((address) => isWanted && setStill({ path, address }));
    return () => {
      isWanted = false;
    };
  }, [path]);
  if (still?.path !== path || !still.address) return children;
  return (
    <span className={styles.still}>
      <img src={still.address} alt="" />
      <i>
        <Icon of={PlayMark} size={16} />
      </i>
    </span>
  );
}
