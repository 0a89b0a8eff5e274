import { RotateCcw, ZoomIn, ZoomOut } from 'lucide-react';
import { type CSSProperties, useEffect, useRef, useState } from 'react';
import { IconButton } from '../widgets/button';
import { Icon } from '../widgets/icon';
import { Scaffold } from '../widgets/scaffold';
import { ErrorView } from '../widgets/status_view';
import styles from './custom_image_scroll_view.module.css';

const step = 1.25;
const limit = (scale: number) => Math.min(5, Math.max(0.1, scale));
const apart = ([a, b]: TouchList | Touch[]) => Math.hypot(a!.clientX - b!.clientX, a!.clientY - b!.clientY);

/** How the NX wallet is used, as one long picture to read at any size. */
export function CustomImageScrollView() {
  const [scale, setScale] = useState(1);
  const [failed, setFailed] = useState(false);
  const ground = useRef<HTMLDivElement>(null);
  const now = useRef(scale);
  now.current = scale;

  useEffect(() => {
    const element = ground.current;
    if (!element) return;
    let from = { apart: 1, scale: 1 };
    const begin = ({ touches }: TouchEvent) => {
      if (touches.length === 2) from = { apart: apart(touches), scale: now.current };
    };
    const move = (event: TouchEvent) => {
      if (event.touches.length !== 2) return;
      event.preventDefault();
      setScale(limit((from.scale * apart(event.touches)) / from.apart));
    };
    element.addEventListener('touchstart', begin, { passive: true });
    element.addEventListener('touchmove', move, { passive: false });
    return () => {
      element.removeEventListener('touchstart', begin);
      element.removeEventListener('touchmove', move);
    };
  }, []);

  return (
    <Scaffold
      title="NX钱包教程"
      scrolls={false}
      actions={
        <>
          <IconButton label="缩小" className={styles.tool} onClick={() => setScale(limit(scale / step))}>
            <Icon of={ZoomOut} />
          </IconButton>
          <IconButton label="放大" className={styles.tool} onClick={() => setScale(limit(scale * step))}>
            <Icon of={ZoomIn} />
          </IconButton>
          <IconButton label="重置" className={styles.tool} onClick={() => setScale(1)}>
            <Icon of={RotateCcw} />
          </IconButton>
        </>
      }
    >
      <div ref={ground} className={styles.ground}>
        {failed ? (
          <ErrorView text="图片加载失败" retry={() => setFailed(false)} />
        ) : (
          <img
            src="/images/nxpaystudy.webp"
            alt="NX钱包使用步骤"
            style={{ '--scale': scale } as CSSProperties}
            onError={() => setFailed(true)}
          />
        )}
      </div>
    </Scaffold>
  );
}
