import { barOrder, homeTabs, reducedBarOrder, Tab } from '@/core/router/home_tabs';
import { Count } from '@/kit/widgets/marks';
import styles from './home_bottom_nav_bar.module.css';

interface HomeBottomNavBarProps {
  current: Tab;
  /** Lies over a video that fills the screen. */
  immersive: boolean;
  dark: boolean;
  unread: number;
  reduced: boolean;
  onTap: (tab: Tab) => void;
}

const pictureOf = (icon: string, form: '' | '_dark' | '_sel') => `/images/nav/tab_ic_${icon}${form}.png`;

/** Held here, they stay at hand, and a tap changes the icons in the same frame as the words beside them. */
const ready: HTMLImageElement[] = [];

/** Fetches the other forms of the icons. */
export function preloadIcons(): void {
  if (ready.length > 0) return;
  for (const { icon } of Object.values(homeTabs))
    for (const form of ['', '_dark', '_sel'] as const) {
      const picture = new Image();
      picture.src = pictureOf(icon, form);
      ready.push(picture);
    }
}

export const HomeBottomNavBar = ({ current, immersive, dark, unread, reduced, onTap }: HomeBottomNavBarProps) => (
  <nav className={`${styles.bar} ${immersive ? styles.immersive : ''}`}>
    {(reduced ? reducedBarOrder : barOrder).map((tab) => {
      const { label, icon } = homeTabs[tab];
      const selected = tab === current;
      return (
        <button
          key={tab}
          type="button"
          aria-current={selected ? 'page' : undefined}
          className={selected ? styles.selected : ''}
          onClick={() => onTap(tab)}
        >
          <span className={styles.icon}>
            <img decoding="sync" src={pictureOf(icon, selected ? '_sel' : dark || immersive ? '_dark' : '')} alt="" />
            {tab === Tab.game && <span className={styles.vip}>送VIP</span>}
            {tab === Tab.profile && <Count value={unread} className={styles.unread} />}
          </span>
          {label}
        </button>
      );
    })}
  </nav>
);
