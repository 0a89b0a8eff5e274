import type { ComponentProps } from 'react';
import { Scaffold } from '@/kit/widgets/scaffold';
import styles from './drama_scaffold.module.css';

/** A page beside the tab of the AI dramas: its title, and in small what else is known of the list. */
export const AiDramaSecondaryScaffold = ({
  title,
  subtitle,
  ...rest
}: Omit<ComponentProps<typeof Scaffold>, 'title'> & { title: string; subtitle?: string }) => (
  <Scaffold
    scrolls={false}
    {...rest}
    title={
      subtitle ? (
        <span className={styles.title}>
          {title}
          <small>{subtitle}</small>
        </span>
      ) : (
        title
      )
    }
  />
);
