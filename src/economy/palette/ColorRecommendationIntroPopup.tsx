import { TutorialArrow } from '../../drawing/tools/DrawingToolPanel';
import type { OwnedColor } from '../../records/PlayerInventory';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { FadeInOnShow } from '../../ui/motion/FadeInOnShow';
import { PopIn } from '../../ui/motion/PopIn';
import { useClose } from '../../ui/overlays/useClose';
import { picture } from '../../ui/pictures/picture';
import { ColorRow, PaletteColorCell, PaletteDivider } from './ColorCells';
import palette from './ColorPalette.module.css';
import styles from './ColorRecommendationIntroPopup.module.css';
import { paletteRows } from './mergePaletteEntries';

interface IntroProps {
  readonly recommendedColors: readonly number[];
  readonly usable: readonly OwnedColor[];
  readonly paletteTop: number;
}

/** Points at the colours that suit the word, over a copy of the palette in its own place. */
export function ColorRecommendationIntroPopup({ recommendedColors, usable, paletteTop }: IntroProps) {
  const close = useClose();
  const { recommended, others } = paletteRows(recommendedColors, usable);
  const arrowLeft = (32 * recommended.length + 5 * (recommended.length - 1)) / 2;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the button does the same from a keyboard
    // biome-ignore lint/a11y/useKeyWithClickEvents: see above
    <div className={styles.page} onClick={() => close()}>
      <div className={styles.news} style={{ height: paletteTop }}>
        <PopIn delay={100} duration={200} className={styles.head}>
          <span className={styles.tag}>INTRODUCING</span>
          <img src={picture('ink_ftue_title')} alt="Recommended colors" />
        </PopIn>
        <PopIn delay={320} duration={200}>
          <img className={styles.graphic} src={picture('ink_ftue_graphic')} alt="" />
        </PopIn>
        <PopIn delay={540} duration={200}>
          <p>Make your drawings more colorful with our handpicked recommendations!</p>
        </PopIn>
        <PopIn delay={760} duration={200}>
          <DepthButton label="Try It" width={151} onTap={() => close()} />
        </PopIn>
      </div>
      <FadeInOnShow delay={980} duration={200}>
        <div className={styles.arrow} style={{ top: paletteTop, left: `calc(${arrowLeft} * var(--u))` }}>
          <TutorialArrow />
        </div>
        <div className={`${styles.copy} ${palette.palette}`} style={{ top: paletteTop }}>
          <div className={palette.list}>
            <ColorRow title="Recommended Colors">
              {recommended.map(({ color, owned, recommendedIndex }) => (
                <PaletteColorCell
                  key={color}
                  color={color}
                  selected={recommendedIndex === 0}
                  forSale={!owned}
                  onTap={() => close()}
                />
              ))}
            </ColorRow>
            <PaletteDivider />
            <ColorRow>
              {others.map(({ color, ownedIndex }) => (
                <PaletteColorCell
                  key={color}
                  color={color}
                  selected={ownedIndex === 0}
                  onTap={() => close()}
                />
              ))}
            </ColorRow>
          </div>
        </div>
      </FadeInOnShow>
    </div>
  );
}
