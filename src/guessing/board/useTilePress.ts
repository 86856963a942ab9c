import { type PointerEvent, useRef } from 'react';
import type { BoardStage } from './BoardStage';
import { slideTile } from './tileMotion';

export interface TilePress {
  readonly stage: BoardStage;
  readonly position: number;
  readonly draggable: boolean;
  readonly onTap: () => void;
  readonly onDrop: (from: number, to: number) => void;
}

/** A finger that trembles less than this is tapping, in screen pixels. */
const tapSlop = 8;

/**
 * Taps and drags of one tile. The tile follows the finger by itself, without a render; each tile minds
 * its own finger, so that two thumbs can play at once.
 */
export function useTilePress({ stage, position, draggable, onTap, onDrop }: TilePress) {
  const press = useRef<{ pointer: number; x: number; y: number; dragging: boolean }>(undefined);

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
      event.currentTarget.setPointerCapture(event.pointerId);
      press.current = { pointer: event.pointerId, x: event.clientX, y: event.clientY, dragging: false };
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
      const tile = event.currentTarget;
      const { dragging } = move.start;
      if (!dragging) {
        layDown(tile);
        if (Math.hypot(move.x, move.y) < tile.offsetWidth) onTap();
        return;
      }
      const { left, top, width, height } = tile.getBoundingClientRect();
      const finger = { x: event.clientX, y: event.clientY };
      const middle = { x: left + width / 2, y: top + height / 2 };
      const target = stage.dropTargetAt(finger, position) ?? stage.dropTargetAt(middle, position);
      const isTaken = target !== undefined && stage.drop(position, target, onDrop);
      layDown(tile);
      if (!isTaken) slideTile(tile, move, 200);
    },

    onPointerCancel(event: PointerEvent<HTMLElement>) {
      if (moved(event)) layDown(event.currentTarget);
    },

    /** Keyboards and screen readers click without a finger. */
    onClick(event: { detail: number }) {
      if (event.detail === 0) onTap();
    },
  };
}
