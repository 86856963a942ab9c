import { useEffect, useRef } from 'react';
import type { BoardPoint } from '../records/DrawingCommand';
import type { CanvasSize } from '../records/DrawingData';
import type { Release } from '../state/Disposer';
import { listen } from '../state/listen';
import { beginMotion, oncePerFrame } from '../state/waits';
import { isPress } from '../ui/isPress';
import styles from './DrawingCanvasView.module.css';

/** Receives the moves of the pen on the canvas, in board units. */
export interface PenHandlers {
  onPenDown(position: BoardPoint): void;
  /** `delta` is the distance since the last call. */
  onPenMove(delta: BoardPoint): void;
  onPenUp(): void;
  /** Called in place of `onPenUp` for a hand that only rested on the canvas. */
  onPenCancel(): void;
}

interface ActivePointer {
  readonly id: number;
  readonly isTouch: boolean;
  /** Board units. */
  way: number;
  /** The last position that was passed on, and the positions since then. */
  reported: BoardPoint;
  readonly seen: BoardPoint[];
  cancelReport: Release;
  readonly endMotion: Release;
}

/** Board units. Positions of one frame that are closer together than this add nothing to the curve. */
const minStep = 4;
/** Board units. A hand that rests on the screen moves less. */
const maxRest = 20;

/**
 * Handles finger, pen and mouse. One pointer draws; others are ignored until it lifts, but a pen takes over from the
 * hand that holds it. A cancelled pointer counts as lifted, so that no stroke stays open. Sends one move per frame, or a
 * few when the finger is fast.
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
        active.way += way;
        latest.current.pen.onPenMove(delta);
      }
    };
    const lift = (isHand = false) => {
      if (!active) return;
      active.cancelReport();
      active.endMotion();
      report();
      active = undefined;
      const { pen } = latest.current;
      if (isHand) pen.onPenCancel();
      else pen.onPenUp();
    };

    const down = (event: PointerEvent) => {
      event.preventDefault();
      if (!isPress(event)) return;
      if (event.pointerType === 'pen' && active?.isTouch) lift(true);
      if (active) return;
      const position = positionOf(event);
      active = {
        id: event.pointerId,
        isTouch: event.pointerType === 'touch',
        way: 0,
        reported: position,
        seen: [],
        cancelReport: () => {},
        endMotion: beginMotion(),
      };
      // The line continues when the finger leaves the canvas.
      element.setPointerCapture(event.pointerId);
      latest.current.pen.onPenDown(position);
    };
    const move = (event: PointerEvent) => {
      if (event.pointerId !== active?.id) return;
      // Some browsers don't report the positions between two frames.
      const events = event.getCoalescedEvents?.() ?? [];
      active.seen.push(...(events.length > 0 ? events : [event]).map(positionOf));
      active.cancelReport = oncePerFrame(report);
    };
    const end = (event: PointerEvent) => {
      if (event.pointerId === active?.id) lift();
    };
    /** Browsers cancel the touch of a hand once they notice the pen. */
    const cancel = (event: PointerEvent) => {
      if (event.pointerId !== active?.id) return;
      report();
      lift(active.isTouch && active.way < maxRest);
    };
    // Some browsers scroll or navigate back by gesture unless the touch event itself is cancelled. A pen that rests, or
    // its button, would open a menu.
    const refuse = (event: Event) => event.cancelable && event.preventDefault();

    const release = listen(
      element,
      {
        pointerdown: down,
        pointermove: move,
        pointerup: end,
        pointercancel: cancel,
        lostpointercapture: end,
        touchstart: refuse,
        contextmenu: refuse,
      },
      { passive: false },
    );
    return () => {
      lift();
      release();
    };
  }, []);

  return <div ref={surface} className={styles.pointer} data-board role="img" aria-label="Drawing canvas" />;
}
