import { SoundButton } from '../buttons/SoundButton';
import { type PictureName, picture } from '../pictures/picture';
import styles from './HeaderIcon.module.css';

interface HeaderIconProps {
  readonly label: string;
  readonly icon: PictureName;
  readonly onTap: () => unknown;
}

/** A small button with a picture, for the right end of a header. */
export const HeaderIcon = ({ label, icon, onTap }: HeaderIconProps) => (
  <SoundButton label={label} className={styles.icon} onTap={onTap}>
    <img src={picture(icon)} alt="" />
  </SoundButton>
);
