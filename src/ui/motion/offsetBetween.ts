/** Returns how far the centre of `from` is from that of `to`, in pixels; undefined if one of them is missing. */
export function offsetBetween(
  from: Element | null | undefined,
  to: Element | null | undefined,
): { readonly x: number; readonly y: number } | undefined {
  const [start, end] = [from?.getBoundingClientRect(), to?.getBoundingClientRect()];
  if (!start || !end) return undefined;
  return {
    x: start.x + start.width / 2 - end.x - end.width / 2,
    y: start.y + start.height / 2 - end.y - end.height / 2,
  };
}
