/*
 * Lays out the frame that the login pages share: back button, picture, title, note, the page's own
 * form fields and a row of other ways to sign in. Pages pass their fields as children and get one
 * onSubmit call for the whole form. The keyboard's height and the theme are read here, so pages
 * needn't deal with either.
 */
import type { LucideIcon } from 'lucide-react';
import type { CSSProperties, ReactNode } from 'react';
import { HapticService } from '@/core/services/device/haptic_service';
import { useValue } from '@/core/state/use_store';
import { useIsDark } from '@/core/theme/use_theme';
import { BackButton } from '@/kit/widgets/back_button';
import { Icon } from '@/kit/widgets/icon';
import { Later } from '@/kit/widgets/later';
import { phone } from '@/platform/phone';
import styles from './login_scene.module.css';

/**
 * The label also serves as the React key, so it must differ between the ways of one page.
 */
export interface OtherWay {
  icon: LucideIcon;
  label: string;
  go: () => void;
}

interface LoginSceneProps {
  title: string;
  note: ReactNode;
  /** The first page of several closes, the others go back. */
  first?: boolean;
  /** How far to the right the boat has sailed, in percent. */
  place?: number;
  /**
   * Runs for a tap on the submit button as well as for Enter in a field, so the handler has to
   * bear being called while work is running.
   */
  onSubmit: () => void;
  /** Said above the other ways. */
  otherwise?: string;
  others?: OtherWay[];
  children: ReactNode;
}

/**
 * Wraps an action so that the haptic tap comes before it, even if the action opens another page.
 */
const withTouch = (go: () => void) => () => {
  HapticService.lightImpact();
  go();
};

/** A boat above the clouds and one form. The picture gives way to the keyboard. */
export function LoginScene({
  title,
  note,
  first,
  place = 62,
  onSubmit,
  otherwise,
  others = [],
  children,
}: LoginSceneProps) {
  // This phone is the device, not a number. A keyboard height above 0 hides the other ways.
  const isTyping = useValue(phone.keyboard) > 0;
  const picture = useIsDark() ? 'night' : 'day';
  return (
    <div className={styles.page}>
      <BackButton cross={first} className={styles.back} />
      <div className={styles.room} />
      <form
        className={styles.form}
        noValidate
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and load the page anew.
          event.preventDefault();
          onSubmit();
        }}
      >
        <div className={styles.scene} style={{ '--place': `${place}%` } as CSSProperties}>
          <img src={`/images/login/${picture}.webp`} alt="" />
        </div>
        <h1>{title}</h1>
        <p className={styles.note}>{note}</p>
        {children}
      </form>
      {others.length > 0 && !isTyping && (
        <Later>
          <div className={styles.others}>
            {otherwise}
            <div>
              {others.map(({ icon, label, go }) => (
                <button type="button" key={label} onClick={withTouch(go)}>
                  <span>
                    <Icon of={icon} />
                  </span>
                  {label}
                </button>
              ))}
            </div>
          </div>
        </Later>
      )}
    </div>
  );
}
