import '@/core/theme/tokens.css';
import {
  type ComponentType,
  type CSSProperties,
  lazy,
  type ReactNode,
  Suspense,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { useValue } from '@/core/state/use_store';
import { keysOf, pressKey, textField, watchFields } from '@/platform/guest/fields';
import type { SimulatedPhone } from '@/platform/page/phone';
import styles from './phone_frame.module.css';
import { StatusBar } from './status_bar';
import { useBody, useHeldOrientation } from './use_body';

/** The phone without the client, which most people never see. */
const HomeScreen = lazy(async () => ({ default: (await import('./home_screen')).HomeScreen }));

const rising = { duration: 300, easing: 'ease-out' };

/**
 * The body of the phone; everything of the client stands inside of it. The soft keyboard makes the client's
 * area lower; what should keep its height meanwhile takes `--screen-height`.
 */
export function PhoneFrame({ phone, children }: { phone: SimulatedPhone; children: ReactNode }) {
  const { framed, width, height, scale, turned } = useBody(phone);
  const keyboard = useValue(phone.keyboard);
  const brightness = useValue(phone.brightness);
  const bars = useValue(phone.systemBars);
  const closed = useValue(phone.closed);
  const systemTone = usePageOfSystem(phone) ?? (closed ? 'light' : undefined);
  const Surfaces = useSurfaces(phone);
  const desk = useRef<HTMLDivElement>(null);
  const body = useRef<HTMLDivElement>(null);
  const client = useRef<HTMLDivElement>(null);
  const lying = width > height;

  const top = framed && bars.visible ? (lying ? 28 : 40) : 0;
  const bottom = framed && bars.visible ? 20 : 0;
  useLayoutEffect(() => {
    phone.insets.value = { top, bottom };
    phone.keyboardHeight = height < 500 ? 196 : 300;
    if (phone.keyboard.value > 0) void phone.showKeyboard();
  }, [phone, top, bottom, height]);

  useEffect(() => {
    phone.attended = true;
    const stop = watchFields((field) => phone.typeInto(field && { keys: keysOf(field), press: pressKey }));
    return () => {
      stop();
      phone.attended = false;
    };
  }, [phone]);

  // A real phone is the window: the client's turns with it.
  const held = useHeldOrientation();
  useLayoutEffect(() => phone.hold(held), [phone, held]);

  // The design's measure is a share of the phone's width, and so of the window's where that is the phone.
  useLayoutEffect(() => {
    const isNarrower = window.innerWidth < 600 && scale > 1;
    document.documentElement.style.setProperty('--dp', isNarrower ? `${width / 393}px` : '');
  }, [width, scale]);

  // What is being written is in sight: while the keyboard rises, and where it stands already when a page opens.
  useEffect(() => {
    const show = () => {
      const field = textField(document.activeElement);
      if (phone.keyboard.value > 0) field?.scrollIntoView({ block: 'nearest' });
    };
    const size = new ResizeObserver(show);
    size.observe(client.current!);
    const stop = phone.field.subscribe(() => void atRest(document.activeElement).then(show));
    return () => {
      size.disconnect();
      stop();
    };
  }, [phone]);

  const before = useRef(lying);
  useLayoutEffect(() => {
    if (before.current === lying) return;
    before.current = lying;
    // Drawn without a frame it does not turn in the hand: what comes back from a film that lies comes out of the dark.
    if (!framed && !lying) {
      const { style } = desk.current!;
      // Not animated: Chromium dies of the next turn once it has collected an animation of a background.
      style.background = '#000';
      body.current!.animate({ opacity: [0, 0, 1] }, rising).onfinish = () => {
        style.background = '';
      };
      return;
    }
    const rest = turned ? 90 : 0;
    body.current?.animate([{ rotate: `${rest + (lying ? -90 : 90)}deg` }, { rotate: `${rest}deg` }], {
      duration: matchMedia('(prefers-reduced-motion: reduce)').matches ? 0 : 380,
      easing: 'cubic-bezier(.22, 1, .36, 1)',
    });
  }, [lying, turned, framed]);

  const measures = {
    width,
    height,
    scale: scale === 1 ? undefined : scale,
    rotate: turned ? '90deg' : undefined,
    '--screen-height': `${height}px`,
    ...(framed && { '--safe-top': `${top}px`, '--safe-bottom': `${keyboard > 0 ? 0 : bottom}px` }),
  } as CSSProperties;

  return (
    <div ref={desk} className={`${styles.desk} ${turned ? styles.covered : ''}`}>
      <div ref={body} className={`${styles.body} ${framed ? styles.framed : ''}`} style={measures}>
        <div className={styles.screen} data-testid="phone-screen">
          <div ref={client} className={styles.client} style={{ bottom: keyboard }}>
            {closed ? (
              <Suspense>
                <HomeScreen phone={phone} />
              </Suspense>
            ) : (
              children
            )}
          </div>
          {Surfaces && <Surfaces phone={phone} />}
          {framed && bars.visible && (
            <>
              <StatusBar phone={phone} tone={systemTone ?? bars.icons} low={lying} />
              <div className={styles.gesture} />
            </>
          )}
          {brightness < 1 && <div className={styles.dim} style={{ opacity: (1 - brightness) * 0.72 }} />}
        </div>
      </div>
    </div>
  );
}

/** Until nothing that the element stands in is on its way any more. */
async function atRest(element: Element | null): Promise<void> {
  const motions: Animation[] = [];
  for (let at = element; at; at = at.parentElement) motions.push(...at.getAnimations());
  await Promise.allSettled(motions.map(({ finished }) => finished));
}

/** Milliseconds after which a start has better things behind it. */
const settled = 2000;

/** The system's surfaces, whose code comes after the start, or with the first thing that it has to show. */
function useSurfaces(phone: SimulatedPhone): ComponentType<{ phone: SimulatedPhone }> | undefined {
  const [Surfaces, setSurfaces] = useState<ComponentType<{ phone: SimulatedPhone }>>();
  useEffect(() => {
    if (Surfaces) return;
    const load = () => {
      // A host that is gone for a moment is asked again with the next thing to show.
      import('./system_surfaces').then(
        (code) => setSurfaces(() => code.SystemSurfaces),
        () => {},
      );
    };
    const stops = [phone.questions, phone.keyboard, phone.notice, phone.gameMenu].map((one) => one.subscribe(load));
    // A keyboard whose code is still to come leaves a gap where it rises.
    const early = setTimeout(load, settled);
    return () => {
      clearTimeout(early);
      for (const stop of stops) stop();
    };
  }, [phone, Surfaces]);
  return Surfaces;
}

/** How the bars are drawn while a whole page of the phone's system covers the client. */
function usePageOfSystem(phone: SimulatedPhone): 'light' | 'theme' | undefined {
  const kind = useValue(phone.questions)[0]?.kind;
  if (kind === 'camera') return 'light';
  return kind === 'settings' || kind === 'gallery' ? 'theme' : undefined;
}
