import styles from './review_badge.module.css';

/** Stands beside a name or picture that the service still looks at. */
export const ReviewBadge = () => <span className={styles.badge}>审核中</span>;
