import { RotateCcw, ZoomIn, ZoomOut } from 'lucide-react';
import { useCallback, useEffect, useRef, useState } from 'react';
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
  const [failed, setFailed] = useState(false);
  const ground = useRef<HTMLDivElement>(null);
  const picture = useRef<HTMLImageElement>(null);
  const scale = useRef(1);

  /** What lies at this place of the screen, or in the middle, stays there. */
  const zoom = useCallback((to: number, at?: { x: number; y: number }) => {
    const img = picture.current;
    if (!img) return;
    const { left, top, width, height } = ground.current!.getBoundingClientRect();
    const { x, y } = at ?? { x: left + width / 2, y: top + height / 2 };
    const before = img.getBoundingClientRect();
    scale.current = limit(to);
    img.style.setProperty('--scale', String(scale.current));
    const after = img.getBoundingClientRect();
    const grown = after.width / before.width;
    ground.current!.scrollBy({
      left: after.x - before.x + (x - before.x) * (grown - 1),
      top: after.y - before.y + (y - before.y) * (grown - 1),
      behavior: 'instant',
    });
  }, []);

  useEffect(() => {
    const element = ground.current;
    if (!element) return;
    let from = { apart: 1, scale: 1 };
    const begin = ({ touches }: TouchEvent) => {
      if (touches.length === 2) from = { apart: apart(touches), scale: scale.current };
    };
    const move = (event: TouchEvent) => {
      const [a, b] = event.touches;
      if (!a || !b || event.touches.length > 2) return;
      event.preventDefault();
      const middle = { x: (a.clientX + b.clientX) / 2, y: (a.clientY + b.clientY) / 2 };
      zoom((from.scale * apart(event.touches)) / from.apart, middle);
    };
    element.addEventListener('touchstart', begin, { passive: true });
    element.addEventListener('touchmove', move, { passive: false });
    return () => {
      element.removeEventListener('touchstart', begin);
      element.removeEventListener('touchmove', move);
    };
  }, [zoom]);

  return (
    <Scaffold
      title="NX钱包教程"
      scrolls={false}
      actions={
        <>
          <IconButton label="缩小" className={styles.tool} onClick={() => zoom(scale.current / step)}>
            <Icon of={ZoomOut} />
          </IconButton>
          <IconButton label="放大" className={styles.tool} onClick={() => zoom(scale.current * step)}>
            <Icon of={ZoomIn} />
          </IconButton>
          <IconButton label="重置" className={styles.tool} onClick={() => zoom(1)}>
            <Icon of={RotateCcw} />
          </IconButton>
        </>
      }
    >
      <div ref={ground} className={styles.ground}>
        {failed ? (
          <ErrorView text="图片加载失败" retry={() => setFailed(false)} />
        ) : (
          <img ref={picture} src="/images/nxpaystudy.webp" alt="NX钱包使用步骤" onError={() => setFailed(true)} />
        )}
      </div>
    </Scaffold>
  );
}
