import styles from './SheetGrip.module.css';
import { useClose } from './useClose';

/** The bar at the top of a sheet, in its text colour. A tap closes the sheet. */
export function SheetGrip() {
  const close = useClose();
  return <button type="button" className={styles.grip} aria-label="Close" onClick={() => close()} />;
}
