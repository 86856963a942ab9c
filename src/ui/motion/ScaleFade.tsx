import type { EntranceProps } from './Entrance';

/** Shows its child at the given size and opacity; the screen animates the values. */
export function ScaleFade({ scale, opacity, ...props }: EntranceProps & { scale: number; opacity: number }) {
  return <div {...props} style={{ ...props.style, scale, opacity }} />;
}
