import { useLayoutEffect, useRef } from 'react';
import type { FormerPlace, PlaceView } from './BoardStage';
import styles from './LetterTileView.module.css';
import places from './places.module.css';
import { type TileColor, TileFace } from './TileFace';
import { type TilePress, useTilePress } from './useTilePress';

interface LetterTileViewProps extends TilePress {
  readonly view: PlaceView;
  readonly color: TileColor;
  readonly label: string;
  /** Animates the tile from its previous place. */
  readonly arrive: (tile: HTMLElement, from: FormerPlace) => void;
}

/** A tile that can be tapped and dragged. Needs a new key for each arrival. */
export function LetterTileView({ view, color, label, arrive, ...press }: LetterTileViewProps) {
  const tile = useRef<HTMLButtonElement>(null);
  const handlers = useTilePress(press);
  const { from } = view;
  // Read once, so that a later render doesn't animate the tile again.
  const arriveOnce = useRef(arrive);
  useLayoutEffect(() => {
    if (from && tile.current) arriveOnce.current(tile.current, from);
  }, [from]);

  return (
    <button
      ref={tile}
      type="button"
      className={`${places.reach} ${styles.tile}`}
      aria-label={label}
      data-doomed={view.look === 'doomed' ? press.position % 2 : undefined}
      {...handlers}
    >
      <TileFace letter={view.tile?.letter ?? ''} color={color} />
    </button>
  );
}
