import { useRef } from 'react';
import { TutorialArrow } from '../../drawing/tools/DrawingToolPanel';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { useFollowedBox } from '../../ui/coach/useFollowedBox';
import { FadeInOnShow } from '../../ui/motion/FadeInOnShow';
import { PopIn } from '../../ui/motion/PopIn';
import type { Target } from '../../ui/motion/play';
import { useClose } from '../../ui/overlays/useClose';
import { picture } from '../../ui/pictures/picture';
import { ColorRow, PaletteColorCell, PaletteDivider } from './ColorCells';
import cells from './ColorPalette.module.css';
import styles from './ColorRecommendationIntroPopup.module.css';
import type { paletteRows } from './mergePaletteEntries';

interface IntroProps {
  readonly rows: ReturnType<typeof paletteRows>;
  /** The page of the drawing tools that contains the palette. */
  readonly palette: Target;
}

/** Points at the colours that suit the word, on a copy of the palette that covers the real one. */
export function ColorRecommendationIntroPopup({ rows, palette }: IntroProps) {
  const close = useClose();
  const page = useRef<HTMLDivElement>(null);
  const top = useFollowedBox(page, palette)?.y ?? 0;
  const { recommended, others } = rows;
  const arrowLeft = (32 * recommended.length + 5 * (recommended.length - 1)) / 2;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the button does the same from a keyboard
    // biome-ignore lint/a11y/useKeyWithClickEvents: see above
    <div ref={page} className={styles.page} onClick={() => close()}>
      <div className={styles.news} style={{ height: top }}>
        <PopIn delay={100} duration={200} className={styles.head}>
          <span className={styles.tag}>INTRODUCING</span>
          <h2>
            <img src={picture('ink_ftue_title')} alt="Recommended colors" />
          </h2>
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
        <div className={styles.arrow} style={{ top, left: `calc(${arrowLeft} * var(--u))` }}>
          <TutorialArrow />
        </div>
        <div className={`${styles.copy} ${cells.palette}`} style={{ top }}>
          <div className={cells.list}>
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
