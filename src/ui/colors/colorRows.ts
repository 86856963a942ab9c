/** Splits colours into two rows of about the same length. Up to `longest` of them stay in one row. */
export function colorRows(colors: readonly number[], longest: number): readonly (readonly number[])[] {
  const first = colors.length <= longest ? colors.length : Math.ceil(colors.length / 2);
  return [colors.slice(0, first), colors.slice(first)];
}
