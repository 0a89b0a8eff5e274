import { useLayoutEffect, useRef } from 'react';
import { ScreenInfo } from '@/core/globals/screen_info';
import { NavigatorView } from '@/core/router/navigator_view';
import { Toasts } from '@/kit/toast/toasts';

/** The client's root view: its pages, and the toasts over them. */
export function KxApp() {
  const screen = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const measure = () => {
      const { offsetWidth, offsetHeight } = screen.current!;
      ScreenInfo.screenWidth = offsetWidth;
      ScreenInfo.screenHeight = offsetHeight;
      ScreenInfo.videoHeight = (offsetWidth * 9) / 16;
    };
    // It measures once at the beginning by itself.
    const size = new ResizeObserver(measure);
    size.observe(screen.current!);
    return () => size.disconnect();
  }, []);
  return (
    <div ref={screen} style={{ position: 'absolute', inset: 0 }}>
      <NavigatorView />
      <Toasts />
    </div>
  );
}
