import { useEffect, useRef } from 'react';

interface LottieViewProps {
  /** A path below `/asset/`. */
  src: string;
  /** In design units; the drawings are square. */
  height: number;
  loop?: boolean;
}

/** A drawn animation. Its player is only fetched when the first one is shown. */
export function LottieView({ src, height, loop = true }: LottieViewProps) {
  const place = useRef<HTMLDivElement>(null);
  useEffect(() => {
    let shown = true;
    let stop = () => {};
    const play = async () => {
      const [{ default: player }, drawing] = await Promise.all([
        import('lottie-web/build/player/lottie_light'),
        fetch(src).then((reply) => reply.json()),
      ]);
      if (!shown || !place.current) return;
      const animation = player.loadAnimation({ container: place.current, animationData: drawing, loop });
      stop = () => animation.destroy();
    };
    // Without it there is only an empty place.
    play().catch(() => {});
    return () => {
      shown = false;
      stop();
    };
  }, [src, loop]);
  return <div ref={place} aria-hidden style={{ height: `calc(${height} * var(--dp))` }} />;
}
