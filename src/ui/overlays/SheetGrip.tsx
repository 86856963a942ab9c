import styles from './SheetGrip.module.css';
import { useClose } from './useClose';

/** The bar at the top of a sheet, in the colour of its words. A tap closes it. */
export function SheetGrip() {
  const close = useClose();
  return <button type="button" className={styles.grip} aria-label="Close" onClick={() => close()} />;
}
