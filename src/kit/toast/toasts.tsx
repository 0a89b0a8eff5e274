/*
 * Draws the toasts of ToastService at the bottom of the screen and keeps those that have left it
 * until their fading ends. The service's list is copied into `drawn` during rendering; a toast
 * that is drawn but no longer shown is marked as gone, and the end of its animation removes it.
 * After each render one layout effect lets the toasts glide to their new heights. Another lifts
 * the whole stack above the place where one writes.
 */
import { ChevronRight, CircleAlert, CircleCheck, Info, TriangleAlert } from 'lucide-react';
import { useLayoutEffect, useRef, useState, useSyncExternalStore } from 'react';
import { navigator } from '@/core/router/navigator';
import { useValue } from '@/core/state/use_store';
import { Icon } from '../widgets/icon';
import { type Toast, ToastService } from './toast_service';
import styles from './toasts.module.css';

const icons = { success: CircleCheck, error: CircleAlert, warning: TriangleAlert, info: Info };

/**
 * `add` puts the glide on top of whatever translate the style sheet gives, instead of replacing
 * it.
 */
const glide = { duration: 250, easing: 'cubic-bezier(.22, 1, .36, 1)', composite: 'add' } as const;
/** Page pixels between a toast and what is being written. */
const gap = 12;

export function Toasts() {
  const shown = useValue(ToastService.shown);
  const [drawn, setDrawn] = useState(shown);
  const place = useRef<HTMLDivElement>(null);
  const heights = useRef(new Map<string, number>());
  const top = useSyncExternalStore(navigator.subscribe, () => navigator.top);
  // What has gone stays until it has faded.
  const fresh = shown.filter((toast) => !drawn.includes(toast));
  // A repeated message is a new object, so identity would not find it. By its words it takes the
  // place of the old one, even of one that is fading.
  const sameIn = (all: readonly Toast[], toast: Toast) => all.find(({ message }) => message === toast.message);
  if (fresh.length > 0)
    setDrawn([
      ...drawn.map((toast) => sameIn(fresh, toast) ?? toast),
      ...fresh.filter((toast) => !sameIn(drawn, toast)),
    ]);

  useLayoutEffect(() => {
    const { current } = place;
    // The others make room without a jump.
    const before = heights.current;
    heights.current = new Map();
    for (const toast of current!.querySelectorAll<HTMLElement>('p')) {
      // Measured from the lower edge of the stack. A toast that stood at 0 and now stands at 48
      // starts 48px lower and glides up; a new one has no earlier height and doesn't glide.
      const height = current!.offsetHeight - toast.offsetTop - toast.offsetHeight;
      const way = height - (before.get(toast.id) ?? height);
      if (way !== 0) toast.animate([{ translate: `0 ${way}px` }, { translate: '0 0' }], glide);
      heights.current.set(toast.id, height);
    }
  });
  const isEmpty = drawn.length === 0;
  const stood = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: Another page or sheet may be the one that is written in.
  useLayoutEffect(() => {
    const isFirst = !stood.current;
    stood.current = !isEmpty;
    const writing = document.querySelector<HTMLElement>('[data-current] [data-writing]');
    if (isEmpty || !writing) return;
    const whole = writing.closest<HTMLElement>('[role="dialog"]') ?? writing;
    const { style } = place.current!;
    // With 60 for the bar, a gap of 12 and a usual bottom of 24, the lift is 48px; it is never
    // negative.
    const usual = Number.parseFloat(getComputedStyle(place.current!).bottom);
    const lift = () => {
      style.setProperty('--lift', `${Math.max(0, whole.offsetHeight + gap - usual)}px`);
    };
    // Those that stand already glide there.
    if (isFirst) style.transition = 'none';
    lift();
    // Reading the style applies the lift while the transition is still off; without it the first
    // toast would glide up.
    void getComputedStyle(place.current!).translate;
    style.transition = '';
    const { offsetHeight: height } = whole;
    // The observer also reports once at the start, with the height unchanged, and must not break
    // off a glide then.
    const size = new ResizeObserver(() => {
      // What grows or shrinks takes them along.
      if (whole.offsetHeight !== height) style.transition = 'none';
      lift();
    });
    size.observe(whole);
    return () => {
      size.disconnect();
      style.transition = '';
      style.removeProperty('--lift');
    };
  }, [isEmpty, top]);

  return (
    <div ref={place} className={styles.toasts} role="status">
      {drawn.map((toast) => (
        <p
          key={toast.id}
          id={`toast_${toast.id}`}
          data-gone={!shown.includes(toast) || undefined}
          className={`${styles.toast} ${styles[toast.type]}`}
          onAnimationEnd={() => shown.includes(toast) || setDrawn((all) => all.filter((one) => one !== toast))}
        >
          <Icon of={icons[toast.type]} size={18} />
          {toast.message}
          {toast.action && (
            <button type="button" onClick={() => ToastService.follow(toast)}>
              {toast.action.text}
              <Icon of={ChevronRight} size={16} />
            </button>
          )}
        </p>
      ))}
    </div>
  );
}
