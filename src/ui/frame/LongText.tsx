import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { inNextFrame } from '../../state/waits';
import { scaleToScreen } from '../units';
import styles from './LongText.module.css';

/** Long text shrinks to this share of its size, but not below this size in design pixels. */
const [smallestShare, smallestSize] = [0.65, 10];

/** A name or title on one line. Long text shrinks a little before it is cut off with an ellipsis. */
export function LongText({ children }: { readonly children: ReactNode }) {
  const line = useRef<HTMLSpanElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: has to run for each new text
  useLayoutEffect(() => {
    const room = line.current!;
    let width: number | undefined;
    // Measuring at once would lay out the page again for each text while React still changes it.
    const measure = () =>
      inNextFrame(() => {
        width = shrink(room);
      });
    let cancel = measure();
    const watch = new ResizeObserver(() => {
      if (room.clientWidth !== width) cancel = measure();
    });
    watch.observe(room);
    return () => {
      watch.disconnect();
      cancel();
    };
  }, [children]);
  return (
    <span ref={line} data-one-line className={styles.line} dir="auto">
      <span data-one-line>{children}</span>
    </span>
  );
}

/** Fits the text to the available width, and returns that width. */
function shrink(room: HTMLElement): number {
  const text = room.firstElementChild as HTMLElement;
  text.style.fontSize = '';
  room.removeAttribute('data-cut');
  const { clientWidth } = room;
  // Measured in fractions: text that is only half a pixel too long gets an ellipsis, too.
  const exact = room.getBoundingClientRect().width / text.getBoundingClientRect().width;
  // Both are 0 while the element around them is still growing from nothing. Then there are only whole pixels, each up to
  // half a pixel off.
  const { offsetWidth } = text;
  const rounded = offsetWidth > clientWidth ? (clientWidth - 0.5) / (offsetWidth + 0.5) : 1;
  const share = Number.isNaN(exact) ? rounded : exact;
  if (share < 1) {
    const size = Number.parseFloat(getComputedStyle(room).fontSize);
    const smallest = Math.min(1, Math.max(smallestShare, scaleToScreen(smallestSize) / size));
    text.style.fontSize = `${Math.max(smallest, share - 0.005)}em`;
    room.toggleAttribute('data-cut', share < smallest);
  }
  return clientWidth;
}
