import type { RefObject } from 'react';
import { picture } from '../pictures/picture';
import styles from './ClearButton.module.css';
import { SoundButton } from './SoundButton';

interface ClearButtonProps {
  readonly field: RefObject<HTMLInputElement | null>;
  readonly onClear: () => void;
}

/** Empties a search field. The keyboard stays open for the next search. */
export function ClearButton({ field, onClear }: ClearButtonProps) {
  const clear = () => {
    onClear();
    field.current?.focus();
  };
  return (
    <SoundButton className={styles.clear} label="Clear" onTap={clear}>
      <img src={picture('btn_popup_close')} alt="" />
    </SoundButton>
  );
}
