import { useRef } from 'react';
import { candyStyle } from '../../ui/buttons/candy';
import candy from '../../ui/buttons/candy.module.css';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { picture, smallPicture } from '../../ui/pictures/picture';
import styles from './HintOfferButton.module.css';

/** Offers a hint for watching an ad, so that the player need not give up. Works once. */
export function HintOfferButton({ onTap }: { readonly onTap: () => unknown }) {
  const isTapped = useRef(false);
  const tap = () => {
    if (isTapped.current) return;
    isTapped.current = true;
    return onTap();
  };
  return (
    <SoundButton className={`${candy.candy} ${styles.offer}`} style={candyStyle('primary')} onTap={tap}>
      <img src={smallPicture('w2e_icn')} alt="" />
      Try a HINT
      <span className={styles.tab} style={{ backgroundImage: `url("${picture('boost_hint_bg')}")` }}>
        <img src={picture('boost_hint_icn')} alt="" />
      </span>
    </SoundButton>
  );
}
