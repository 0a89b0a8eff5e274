/** Milliseconds after which a finger presses; until then it may be about to scroll. */
const settles = 100;
/** How long a press is seen after the finger has left, also below the page that it has opened. */
const lingers = 120;
const slack = 8;

/**
 * Marks the button under the finger with `data-pressed`. The engine's own `:active` comes only as a finger leaves,
 * and is gone as soon as something else opens: nobody would see it.
 */
export function showPresses(): void {
  let end = () => {};
  const press = ({ isPrimary, button, target, clientX, clientY }: PointerEvent) => {
    end();
    const pressed = (target as Element).closest<HTMLElement>('button:enabled, a[href], [role="button"]');
    if (!isPrimary || button !== 0 || !pressed) return;
    const over = new AbortController();
    const { signal } = over;
    const show = () => pressed.setAttribute('data-pressed', '');
    let timer = setTimeout(show, settles);
    end = () => {
      over.abort();
      clearTimeout(timer);
      pressed.removeAttribute('data-pressed');
    };
    const release = () => {
      show();
      over.abort();
      clearTimeout(timer);
      timer = setTimeout(end, lingers);
    };
    const move = (event: PointerEvent) => {
      if (Math.hypot(event.clientX - clientX, event.clientY - clientY) > slack) end();
    };
    window.addEventListener('pointermove', move, { signal, passive: true });
    window.addEventListener('pointerup', release, { signal });
    window.addEventListener('pointercancel', () => end(), { signal });
  };
  window.addEventListener('pointerdown', press, { capture: true });
}
