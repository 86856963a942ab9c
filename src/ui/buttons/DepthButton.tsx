import type { CSSProperties, ReactNode } from 'react';
import { FitText } from '../frame/FitText';
import { type ButtonRole, type ColorPair, candyStyle } from './candy';
import candy from './candy.module.css';
import { SoundButton } from './SoundButton';

interface DepthButtonProps {
  readonly label: string;
  readonly onTap?: () => unknown;
  readonly color?: ButtonRole | ColorPair;
  /** Design pixels, or a CSS length where the layout decides. */
  readonly width?: number | string;
  readonly height?: number | string;
  readonly fontSize?: number;
  readonly disabled?: boolean;
  /** Shown beside the label, e.g. a price. */
  readonly children?: ReactNode;
  readonly className?: string;
  readonly style?: CSSProperties;
}

/** The game's standard button: a label on a face with a solid lower edge. */
export function DepthButton({
  label,
  onTap,
  color = 'primary',
  width,
  height = 42,
  fontSize,
  disabled,
  children,
  className = '',
  style,
}: DepthButtonProps) {
  return (
    <SoundButton
      onTap={onTap}
      disabled={disabled}
      className={`${candy.candy} ${className}`}
      style={{
        ...candyStyle(color),
        width: designLength(width),
        height: designLength(height),
        fontSize: designLength(fontSize),
        ...style,
      }}
    >
      <FitText>{label}</FitText>
      {children}
    </SoundButton>
  );
}

function designLength(length: number | string | undefined): string | undefined {
  return typeof length === 'number' ? `calc(${length} * var(--u))` : length;
}
