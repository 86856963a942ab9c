/** Approximate number of letters in a line of a bubble. */
const lineLength = 25;

/** Returns the approximate height of a bubble with this text, in design pixels. */
export function textHeight(text: string, hasQuote: boolean): number {
  const lines = text
    .split('\n')
    .reduce((sum, line) => sum + Math.max(1, Math.ceil(line.length / lineLength)), 0);
  return 48 + lines * 20 + (hasQuote ? 46 : 0);
}
