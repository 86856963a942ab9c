import { useState } from 'react';
import type { DrawingData } from '../records/DrawingData';
import { SpotlightService } from '../registry/contracts/SpotlightService';
import { service } from '../registry/services';
import { SoundButton } from '../ui/buttons/SoundButton';
import { FitText } from '../ui/frame/FitText';
import { showToast } from '../ui/overlays/toasts';
import { picture } from '../ui/pictures/picture';
import styles from './sharing.module.css';

interface SpotlightAddButtonProps {
  /** One of the player's own drawings. */
  readonly drawing: Pick<DrawingData, 'id' | 'meta'>;
  /** Half as wide, with two lines of text beside the picture. */
  readonly isNarrow?: boolean;
}

/** Adds a drawing to Spotlight, where everybody can see it for a day. */
export function SpotlightAddButton({ drawing, isNarrow = false }: SpotlightAddButtonProps) {
  const [state, setState] = useState(() =>
    service(SpotlightService).isInSpotlight(drawing.id) ? 'added' : 'free',
  );
  const add = async () => {
    setState('busy');
    const { word } = drawing.meta.word;
    const isAdded = await service(SpotlightService).addToSpotlight([{ id: drawing.id, word }]);
    if (!isAdded) showToast('Your drawing could not be added to Spotlight.');
    setState(isAdded ? 'added' : 'free');
  };
  const isAdded = state === 'added';
  return (
    <SoundButton
      className={styles.quiet}
      style={isNarrow ? { fontSize: 'calc(14 * var(--u))', lineHeight: 1.15 } : undefined}
      disabled={state !== 'free'}
      onTap={add}
    >
      <img src={picture(`groups/spotlight_${isAdded ? 'added' : 'add'}_but_icn`)} alt="" />
      <FitText>
        {isAdded ? 'Added' : 'Add'} to{isNarrow ? <br /> : ' '}Spotlight
      </FitText>
    </SoundButton>
  );
}
