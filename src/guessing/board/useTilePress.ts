import { type MouseEvent, type PointerEvent, useRef } from 'react';
import type { BoardStage } from './BoardStage';
import { slideTile } from './tileMotion';

export interface TilePress {
  readonly stage: BoardStage;
  readonly position: number;
  readonly draggable: boolean;
  readonly onTap: () => void;
  readonly onDrop: (from: number, to: number) => void;
}

/** A finger on the tile: which one, where it came down, and where the tile stood. */
interface Press {
  readonly pointer: number;
  readonly x: number;
  readonly y: number;
  readonly box: DOMRect;
  dragging: boolean;
}

/** A finger that trembles less than this is tapping, in screen pixels. */
const tapSlop = 8;
/** A browser's click comes this long after the finger at the latest. */
const clickDelay = 500;
/** When a finger last left any tile: the click that follows may hit the one that has come under it since. */
let liftedAt = Number.NEGATIVE_INFINITY;

/**
 * Taps and drags of one tile. The tile follows the finger by itself, without a render; each tile minds
 * its own finger, so that two thumbs can play at once.
 */
export function useTilePress({ stage, position, draggable, onTap, onDrop }: TilePress) {
  const press = useRef<Press>(undefined);

  const moved = (event: PointerEvent) => {
    const start = press.current;
    return start?.pointer === event.pointerId
      ? { start, x: event.clientX - start.x, y: event.clientY - start.y }
      : undefined;
  };

  const layDown = (tile: HTMLElement) => {
    tile.style.translate = '';
    delete tile.dataset.dragged;
    press.current = undefined;
  };

  return {
    onPointerDown(event: PointerEvent<HTMLElement>) {
      if (event.button !== 0 || press.current) return;
      const tile = event.currentTarget;
      tile.setPointerCapture(event.pointerId);
      const { pointerId: pointer, clientX: x, clientY: y } = event;
      press.current = { pointer, x, y, box: tile.getBoundingClientRect(), dragging: false };
      stage.measurePlaces();
    },

    /** A tapped tile is about to leave its place: a focus that goes with it would only hold it up. */
    onMouseDown(event: MouseEvent) {
      event.preventDefault();
    },

    onPointerMove(event: PointerEvent<HTMLElement>) {
      const move = moved(event);
      if (!move || !draggable) return;
      const tile = event.currentTarget;
      if (!move.start.dragging) {
        if (Math.hypot(move.x, move.y) < tapSlop) return;
        move.start.dragging = true;
        tile.dataset.dragged = '';
      }
      tile.style.translate = `${move.x}px ${move.y}px`;
    },

    onPointerUp(event: PointerEvent<HTMLElement>) {
      const move = moved(event);
      if (!move) return;
      liftedAt = event.timeStamp;
      const tile = event.currentTarget;
      const { box, dragging } = move.start;
      if (!dragging) {
        layDown(tile);
        if (Math.hypot(move.x, move.y) < box.width) onTap();
        return;
      }
      const finger = { x: event.clientX, y: event.clientY };
      const middle = { x: box.x + box.width / 2 + move.x, y: box.y + box.height / 2 + move.y };
      const target = stage.dropTargetAt(finger, position) ?? stage.dropTargetAt(middle, position);
      const isTaken = target !== undefined && stage.drop(position, target, onDrop);
      layDown(tile);
      if (!isTaken) slideTile(tile, move, 200);
    },

    onPointerCancel(event: PointerEvent<HTMLElement>) {
      if (moved(event)) layDown(event.currentTarget);
    },

    /** A popup may come up under the finger, which then never lifts here: the tile must not wait for it. */
    onLostPointerCapture(event: PointerEvent<HTMLElement>) {
      if (moved(event)) layDown(event.currentTarget);
    },

    /** Keyboards and screen readers click without a finger; the one that follows a finger has been dealt with. */
    onClick(event: MouseEvent<HTMLElement>) {
      if (event.detail > 0 && event.timeStamp - liftedAt < clickDelay) return;
      const letters = [...(event.currentTarget.closest('section')?.querySelectorAll('button') ?? [])];
      const at = letters.indexOf(event.currentTarget as HTMLButtonElement);
      onTap();
      // The tapped letter is gone, and the focus with it.
      (letters[at + 1] ?? letters[at - 1])?.focus({ preventScroll: true });
    },
  };
}
