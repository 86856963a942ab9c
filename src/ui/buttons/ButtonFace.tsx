import { FitText } from '../frame/FitText';
import { candyStyle } from './candy';
import candy from './candy.module.css';

interface ButtonFaceProps {
  readonly label: string;
  readonly className: string | undefined;
}

/** The look of a main button on a card or row that is a button as a whole. */
export const ButtonFace = ({ label, className = '' }: ButtonFaceProps) => (
  <span className={`${candy.candy} ${className}`} style={candyStyle('primary')}>
    <FitText>{label}</FitText>
  </span>
);
