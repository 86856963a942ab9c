import { useEffect, useRef } from 'react';
import type { BoardPoint } from '../records/DrawingCommand';
import type { CanvasSize } from '../records/DrawingData';
import type { Release } from '../state/Disposer';
import { beginMotion, oncePerFrame } from '../state/waits';
import styles from './DrawingCanvasView.module.css';

/** What the pen does on the canvas, in board units. */
export interface PenHandlers {
  onPenDown(position: BoardPoint): void;
  /** The way since the last call. */
  onPenMove(delta: BoardPoint): void;
  onPenUp(): void;
}

interface ActivePointer {
  readonly id: number;
  /** Where the pen was reported last, and where it has been since. */
  reported: BoardPoint;
  readonly seen: BoardPoint[];
  cancelReport: Release;
  readonly endMotion: Release;
}

/** Places of one frame that lie closer than this tell nothing about a bend, in board units. */
const minStep = 4;

/** Lets a finger that came down on something above the canvas draw below it, from that place on. */
export function drawBelow(down: PointerEvent): void {
  const below = document.elementsFromPoint(down.clientX, down.clientY);
  const canvas = below.find((element) => element.classList.contains(styles.pointer!));
  canvas?.dispatchEvent(new PointerEvent('pointerdown', down));
}

/**
 * Takes the finger, pen or mouse. One pointer draws, others are ignored until it lifts;
 * an interrupted one counts as lifted, so that no stroke stays open. Moves come once a frame: one, or a few
 * when the finger is fast.
 */
export function PointerLayer({ board, pen }: { board: CanvasSize; pen: PenHandlers }) {
  const surface = useRef<HTMLDivElement>(null);
  const latest = useRef({ board, pen });
  latest.current = { board, pen };

  useEffect(() => {
    const element = surface.current;
    if (!element) return;
    let active: ActivePointer | undefined;

    const positionOf = (event: PointerEvent): BoardPoint => {
      const { left, top, width, height } = element.getBoundingClientRect();
      const { board } = latest.current;
      return {
        x: ((event.clientX - left) * board.width) / width,
        y: ((event.clientY - top) * board.height) / height,
      };
    };
    const report = () => {
      if (!active) return;
      const { seen } = active;
      const last = seen.at(-1);
      for (const place of seen.splice(0)) {
        const delta = { x: place.x - active.reported.x, y: place.y - active.reported.y };
        const way = Math.hypot(delta.x, delta.y);
        if (way < minStep && (place !== last || way === 0)) continue;
        active.reported = place;
        latest.current.pen.onPenMove(delta);
      }
    };
    const lift = () => {
      if (!active) return;
      active.cancelReport();
      active.endMotion();
      report();
      active = undefined;
      latest.current.pen.onPenUp();
    };

    const down = (event: PointerEvent) => {
      event.preventDefault();
      if (active || event.button !== 0) return;
      const position = positionOf(event);
      active = {
        id: event.pointerId,
        reported: position,
        seen: [],
        cancelReport: () => {},
        endMotion: beginMotion(),
      };
      // The line goes on when the finger slips over the edge.
      element.setPointerCapture(event.pointerId);
      latest.current.pen.onPenDown(position);
    };
    const move = (event: PointerEvent) => {
      if (event.pointerId !== active?.id) return;
      // Some browsers don't tell what came between two frames.
      const events = event.getCoalescedEvents?.() ?? [];
      active.seen.push(...(events.length > 0 ? events : [event]).map(positionOf));
      active.cancelReport = oncePerFrame(report);
    };
    const end = (event: PointerEvent) => {
      if (event.pointerId === active?.id) lift();
    };
    // Some browsers scroll or go back by gesture unless the touch itself is refused.
    const refuse = (event: TouchEvent) => event.cancelable && event.preventDefault();

    element.addEventListener('pointerdown', down);
    element.addEventListener('pointermove', move);
    element.addEventListener('pointerup', end);
    element.addEventListener('pointercancel', end);
    element.addEventListener('lostpointercapture', end);
    element.addEventListener('touchstart', refuse, { passive: false });
    return () => {
      lift();
      element.removeEventListener('pointerdown', down);
      element.removeEventListener('pointermove', move);
      element.removeEventListener('pointerup', end);
      element.removeEventListener('pointercancel', end);
      element.removeEventListener('lostpointercapture', end);
      element.removeEventListener('touchstart', refuse);
    };
  }, []);

  return <div ref={surface} className={styles.pointer} role="img" aria-label="Drawing canvas" />;
}
