import { FitText } from '../../ui/frame/FitText';
import styles from './Slogan.module.css';

export function Slogan() {
  return (
    <p className={styles.slogan}>
      <FitText>
        Scrawlix me is fun playing with
        <br />a <b>GROUP</b> of friends!
      </FitText>
    </p>
  );
}
