/*
 * Wraps content in elements whose movement is defined in the stylesheet. The fade, scale and slide
 * widgets pass a class and their starting values to Entrance, which hands them on as CSS custom
 * properties. The bounce and tap widgets use their classes directly, the latter on a real button.
 */
import type { CSSProperties, ReactNode } from 'react';
import styles from './entrance.module.css';

interface EntranceProps {
  /** Milliseconds. */
  duration?: number;
  delay?: number;
  /** A CSS timing function. */
  curve?: string;
  className?: string;
  children: ReactNode;
}

/**
 * React's CSSProperties has no custom properties, so names beginning with two dashes are added
 * here.
 */
type Values = CSSProperties & Record<`--${string}`, string | number | undefined>;

function Entrance({
  look,
  values,
  duration = 300,
  delay = 0,
  curve,
  className = '',
  children,
}: EntranceProps & { look: string | undefined; values?: Values }) {
  // The values come last and would win over a timing of the same name. An undefined curve sets no
  // property, which leaves the choice to the stylesheet.
  const style: Values = { '--duration': `${duration}ms`, '--delay': `${delay}ms`, '--curve': curve, ...values };
  return (
    <div className={`${look} ${className}`} style={style}>
      {children}
    </div>
  );
}

export const FadeInWidget = (props: EntranceProps) => <Entrance look={styles.fade} {...props} />;

/** Grows into its place and a little beyond. */
export const ScaleInWidget = ({ begin = 0.8, ...props }: EntranceProps & { begin?: number }) => (
  <Entrance look={styles.scale} values={{ '--begin': begin }} {...props} />
);

interface SlideInProps extends EntranceProps {
  /** Where it comes from, in parts of its own size. */
  x?: number;
  y?: number;
}

/**
 * Parts become percentages: a y of 0.2 is passed as '20%', and -0.2 as '-20%'.
 */
export const SlideInWidget = ({ x = 0, y = 0, ...props }: SlideInProps) => (
  <Entrance look={styles.slide} values={{ '--x': `${x * 100}%`, '--y': `${y * 100}%` }} {...props} />
);
SlideInWidget.fromBottom = (props: EntranceProps) => <SlideInWidget y={0.2} {...props} />;
SlideInWidget.fromTop = (props: EntranceProps) => <SlideInWidget y={-0.2} {...props} />;

/** Rises and sinks for as long as it is there. */
export const BounceWidget = ({ className = '', children }: { className?: string; children: ReactNode }) => (
  <div className={`${styles.bounce} ${className}`}>{children}</div>
);

interface TapScaleProps {
  onPress?: () => void;
  scale?: number;
  duration?: number;
  /**
   * Becomes the button's accessible name, which matters when the children are only an icon.
   */
  label?: string;
  className?: string;
  children: ReactNode;
}

/** Gives way under the finger and springs back. */
export const TapScaleWidget = ({
  onPress,
  scale = 0.95,
  duration = 100,
  label,
  className = '',
  children,
}: TapScaleProps) => (
  <button
    type="button"
    aria-label={label}
    className={`${styles.tap} ${className}`}
    style={{ '--scale': scale, '--duration': `${duration}ms` } as CSSProperties}
    onClick={onPress}
  >
    {children}
  </button>
);
