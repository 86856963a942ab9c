import { useLayoutEffect, useRef, useState } from 'react';
import { smoothScroll } from '../motion/prefersReducedMotion';
import { ColorSwatch, hexColor } from './ColorSwatch';
import styles from './PaletteStrip.module.css';
import { offeredColors, type PaletteEntry } from './paletteEntries';

interface PaletteStripProps {
  readonly entries: Iterable<PaletteEntry>;
  /** Also offers colours that suit the word, before the player's own. */
  readonly recommendedFirst: boolean;
  /** The initially selected colour. */
  readonly selectedColor: number;
  readonly onColor: (color: number) => unknown;
  readonly nameOf?: (color: number) => string;
}

const middleScale = 1.2;
const sideScale = 0.9;

/** A horizontally scrolling palette. The colour in the middle is selected, by scrolling or by a tap. */
export function PaletteStrip({
  entries,
  recommendedFirst,
  selectedColor,
  onColor,
  nameOf,
}: PaletteStripProps) {
  const offered = offeredColors(entries, recommendedFirst);
  const [selected, setSelected] = useState(selectedColor);
  const strip = useRef<HTMLDivElement>(null);
  /** Index that the strip scrolls to after a tap. Colours that pass the middle on the way aren't selected. */
  const destination = useRef<number>(undefined);

  const choose = (color: number | undefined) => {
    if (color === undefined || color === selected) return;
    setSelected(color);
    onColor(color);
  };

  /** Enlarges the colours near the middle and returns the index of the middle one. */
  const arrange = (): number | undefined => {
    const element = strip.current;
    const swatches = element && [...element.children].filter((child) => child instanceof HTMLElement);
    const pitch = swatches?.[0]?.offsetWidth;
    if (!element || !pitch) return undefined;
    const middle = element.scrollLeft / pitch;
    swatches.forEach((swatch, index) => {
      const away = Math.min(1, Math.abs(index - middle));
      swatch.style.scale = String(middleScale + (sideScale - middleScale) * away);
    });
    return Math.round(middle);
  };

  const onScroll = () => {
    const middle = arrange();
    if (middle === undefined) return;
    if (destination.current === undefined) choose(offered[middle]?.color);
    else if (destination.current === middle) destination.current = undefined;
  };

  const turnTo = (index: number, behavior: ScrollBehavior) => {
    const element = strip.current;
    const pitch = (element?.firstElementChild as HTMLElement | null)?.offsetWidth ?? 0;
    destination.current = Math.round((element?.scrollLeft ?? 0) / (pitch || 1)) === index ? undefined : index;
    element?.scrollTo({ left: index * pitch, behavior });
  };

  const begin = useRef(() => {
    const start = offered.findIndex(({ color }) => color === selectedColor);
    if (start > 0) turnTo(start, 'instant');
    arrange();
  }).current;
  useLayoutEffect(begin, [begin]);

  return (
    <div ref={strip} className={styles.strip} onScroll={onScroll}>
      {offered.map(({ color }, index) => (
        <button
          key={color}
          type="button"
          className={styles.swatch}
          aria-label={nameOf?.(color) ?? `Color ${hexColor(color)}`}
          aria-pressed={color === selected}
          onClick={() => {
            choose(color);
            turnTo(index, smoothScroll());
          }}
        >
          <ColorSwatch color={color} size={46} />
        </button>
      ))}
    </div>
  );
}
