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

/** The pointer on the tile, when and where it touched the screen, and the tile's position at that time. */
interface Press {
  readonly pointer: number;
  readonly at: number;
  readonly x: number;
  readonly y: number;
  readonly box: DOMRect;
  dragging: boolean;
}

/** Screen pixels. A shorter movement of the finger counts as a tap. */
const tapSlop = 8;
/** Milliseconds. A hasty thumb may slip further, but lifts within this time over the same tile. */
const hastyTap = 250;
/** Milliseconds. Browsers send the click at most this long after the finger was lifted. */
const clickDelay = 500;
/** When a finger last left any tile. The click that follows may hit another tile that has moved there since. */
let liftedAt = Number.NEGATIVE_INFINITY;

/**
 * Handles taps and drags of one tile. The tile follows the finger without React renders. Each tile tracks its own
 * pointer, so that two thumbs can play at once.
 */
export function useTilePress({ stage, position, draggable, onTap, onDrop }: TilePress) {
  const press = useRef<Press>(undefined);

  const moved = (event: PointerEvent) => {
    const start = press.current;
    return start?.pointer === event.pointerId
      ? { start, x: event.clientX - start.x, y: event.clientY - start.y }
      : undefined;
  };

  const endPress = (tile: HTMLElement) => {
    tile.style.translate = '';
    delete tile.dataset.dragged;
    press.current = undefined;
  };

  return {
    onPointerDown(event: PointerEvent<HTMLElement>) {
      if (event.button !== 0 || press.current) return;
      const tile = event.currentTarget;
      tile.setPointerCapture(event.pointerId);
      const { pointerId: pointer, timeStamp: at, clientX: x, clientY: y } = event;
      press.current = { pointer, at, x, y, box: tile.getBoundingClientRect(), dragging: false };
      stage.measurePlaces();
    },

    /** Prevents the focus: a tapped tile leaves its place, and moving the focus would delay that. */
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
      const { at, box, dragging } = move.start;
      const way = Math.hypot(move.x, move.y);
      const isHasty = event.timeStamp - at < hastyTap && way < box.width / 2;
      if (!dragging || isHasty) {
        endPress(tile);
        if (way < box.width) onTap();
        return;
      }
      const finger = { x: event.clientX, y: event.clientY };
      const middle = { x: box.x + box.width / 2 + move.x, y: box.y + box.height / 2 + move.y };
      const target = stage.dropTargetAt(finger, position) ?? stage.dropTargetAt(middle, position);
      const isTaken = target !== undefined && stage.drop(position, target, onDrop);
      endPress(tile);
      if (!isTaken) slideTile(tile, move, 200);
    },

    onPointerCancel(event: PointerEvent<HTMLElement>) {
      if (moved(event)) endPress(event.currentTarget);
    },

    /**
     * A popup may open under the finger. Then no pointerup arrives here, and the tile would stay where it was
     * dragged.
     */
    onLostPointerCapture(event: PointerEvent<HTMLElement>) {
      if (moved(event)) endPress(event.currentTarget);
    },

    /** Handles clicks by keyboards and screen readers. Clicks that follow a touch have been handled already. */
    onClick(event: MouseEvent<HTMLElement>) {
      if (event.detail > 0 && event.timeStamp - liftedAt < clickDelay) return;
      const letters = [...(event.currentTarget.closest('section')?.querySelectorAll('button') ?? [])];
      const at = letters.indexOf(event.currentTarget as HTMLButtonElement);
      onTap();
      // The tapped letter disappears, so its neighbour gets the focus.
      (letters[at + 1] ?? letters[at - 1])?.focus({ preventScroll: true });
    },
  };
}
