import { LongText } from '../../ui/frame/LongText';
import styles from './Slogan.module.css';

export function Slogan() {
  return (
    <p className={styles.slogan}>
      <LongText>
        Scrawlix me is fun playing with
        <br />a <b>GROUP</b> of friends!
      </LongText>
    </p>
  );
}
