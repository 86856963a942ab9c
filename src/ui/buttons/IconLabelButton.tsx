import { FitText } from '../frame/FitText';
import { type PictureName, picture } from '../pictures/picture';
import { type ButtonRole, type ColorPair, candyStyle } from './candy';
import candy from './candy.module.css';
import styles from './IconLabelButton.module.css';
import { SoundButton } from './SoundButton';

interface IconLabelButtonProps {
  readonly label: string;
  readonly icon: PictureName;
  readonly color: ButtonRole | ColorPair;
  readonly onTap?: () => unknown;
}

/** A wide button with a picture before its label. */
export function IconLabelButton({ label, icon, color, onTap }: IconLabelButtonProps) {
  return (
    <SoundButton onTap={onTap} className={`${candy.candy} ${styles.button}`} style={candyStyle(color)}>
      <img src={picture(icon)} alt="" />
      <FitText>{label}</FitText>
    </SoundButton>
  );
}
