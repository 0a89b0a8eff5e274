import styles from './title.module.css';

const halves = /^[^，：、；。！？]{1,9}[，：、；。！？][^，：、；。！？]{1,9}[。！？]?$/;

/** The name of a film. Two short halves part at the sign between them, and no word is torn. */
export const Title = ({ className = '', children }: { className?: string; children: string }) => (
  <h3 className={`${halves.test(children) ? styles.halves : ''} ${className}`}>{children}</h3>
);
