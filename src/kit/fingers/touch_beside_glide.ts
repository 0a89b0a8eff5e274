/** A list that glides tells of it with each frame. */
const frames = 50;
const slack = 8;

/**
 * The engine takes a touch for the end of a list's glide, wherever it lands, and makes no click of it. What stands
 * beside the list, such as the bar below it, was meant all the same.
 */
export function hearTouchesBesideGlide(): void {
  let list: Node | undefined;
  let glided = 0;
  const glide = ({ target, timeStamp }: Event) => {
    list = target as Node;
    glided = timeStamp;
  };
  const touch = ({ target, touches, timeStamp }: TouchEvent) => {
    const pressed = (target as Element).closest<HTMLElement>('button:enabled, a[href]');
    const [down] = touches;
    if (!pressed || !down || touches.length > 1 || timeStamp - glided > frames || list?.contains(pressed)) return;
    const leave = (event: TouchEvent) => {
      const [up] = event.changedTouches;
      if (!up || Math.hypot(up.clientX - down.clientX, up.clientY - down.clientY) > slack) return;
      // The engine's own click, should it make one after all
      event.preventDefault();
      pressed.click();
    };
    pressed.addEventListener('touchend', leave, { once: true });
  };
  window.addEventListener('scroll', glide, { capture: true, passive: true });
  window.addEventListener('touchstart', touch, { capture: true, passive: true });
}
