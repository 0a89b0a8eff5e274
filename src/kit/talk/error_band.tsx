import styles from './error_band.module.css';

interface ErrorBandProps {
  text: string;
  retry?: () => void;
  action?: string;
}

/** Why something is missing, over what is there. */
export const ErrorBand = ({ text, retry, action = '重试' }: ErrorBandProps) => (
  <p className={styles.band} role="alert">
    <span>{text}</span>
    {retry && (
      <button type="button" onClick={retry}>
        {action}
      </button>
    )}
  </p>
);
