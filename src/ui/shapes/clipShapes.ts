/** Outlines for `clip-path`, for boxes of any size. */

/** A round bubble whose tail points down from its lower middle. Lengths are CSS lengths. */
export function speechBubble(radius: string, tail: string): string {
  const low = `calc(100% - ${tail})`;
  const tip = 'calc(100% - 2px)';
  return `shape(from ${radius} 0,
    hline to calc(100% - ${radius}), curve to 100% ${radius} with 100% 0,
    vline to calc(${low} - ${radius}), curve to calc(100% - ${radius}) ${low} with 100% ${low},
    hline to calc(50% + ${tail} + 8px), line to calc(50% + 8px) calc(100% - 8px),
    curve to calc(50% - 8px) calc(100% - 8px) with 50% ${tip},
    line to calc(50% - ${tail} - 8px) ${low}, hline to ${radius},
    curve to 0 calc(${low} - ${radius}) with 0 ${low}, vline to ${radius}, curve to ${radius} 0 with 0 0, close)`;
}
