import { picture } from '../pictures/picture';
import styles from './LoadingSpinner.module.css';

interface LoadingSpinnerProps {
  /** Design pixels. */
  readonly size?: number;
  readonly caption?: string;
}

export function LoadingSpinner({ size = 30, caption }: LoadingSpinnerProps) {
  const side = `calc(${size} * var(--u))`;
  return (
    <div className={styles.spinner} role="status" aria-label={caption ?? 'Loading'}>
      <img src={picture('loading_img')} alt="" style={{ width: side, height: side }} />
      {caption && <span>{caption}</span>}
    </div>
  );
}
