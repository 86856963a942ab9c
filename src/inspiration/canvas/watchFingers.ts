import type { Release } from '../../state/Disposer';
import { listen } from '../../state/listen';
import { beginMotion } from '../../state/waits';
import { isPress } from '../../ui/isPress';

/** Called for gestures on a picture. Distances are in pixels of the screen. */
export interface FingerHandlers {
  onMove(dx: number, dy: number): void;
  onPinchStart(): void;
  /** `scale` is the distance between the fingers, relative to that at the start. */
  onPinch(scale: number): void;
  /** Called while a corner is dragged. Positive `growth` makes the picture larger. */
  onPull(growth: number): void;
}

interface Finger {
  readonly isPen: boolean;
  readonly corner?: string;
  x: number;
  y: number;
}

/** Direction in which each corner is dragged to make the picture larger. */
const outwards: Readonly<Record<string, readonly [x: number, y: number]>> = {
  topLeft: [-1, -1],
  bottomLeft: [-1, 1],
  bottomRight: [1, 1],
};

/**
 * One finger anywhere on the surface moves the picture, two fingers pinch it. A finger on an element with
 * `data-corner` drags that corner.
 */
export function watchFingers(surface: HTMLElement, handlers: FingerHandlers): Release {
  const fingers = new Map<number, Finger>();
  let spread = 0;
  let endMotion: Release = () => {};

  const distance = () => {
    const [a, b] = [...fingers.values()];
    return a && b ? Math.hypot(a.x - b.x, a.y - b.y) : 0;
  };
  const startPinch = () => {
    if (fingers.size < 2) return;
    spread = distance();
    handlers.onPinchStart();
  };
  const isOnButton = ({ target }: Event) => (target as Element).closest('button') !== null;

  const down = (event: PointerEvent) => {
    if (!isPress(event) || isOnButton(event)) return;
    event.preventDefault();
    // The hand that holds a pen may rest on the picture, and doesn't pinch it.
    if ([...fingers.values()].some(({ isPen }) => isPen)) return;
    if (fingers.size === 0) endMotion = beginMotion();
    const isPen = event.pointerType === 'pen';
    if (isPen) fingers.clear();
    const { corner } = (event.target as HTMLElement).dataset;
    fingers.set(event.pointerId, { isPen, x: event.clientX, y: event.clientY, corner });
    surface.setPointerCapture(event.pointerId);
    startPinch();
  };
  const move = (event: PointerEvent) => {
    const finger = fingers.get(event.pointerId);
    if (!finger) return;
    const [dx, dy] = [event.clientX - finger.x, event.clientY - finger.y];
    finger.x = event.clientX;
    finger.y = event.clientY;
    const way = outwards[finger.corner ?? ''];
    if (fingers.size > 1) handlers.onPinch(distance() / spread);
    else if (way) handlers.onPull(way[0] * dx + way[1] * dy);
    else handlers.onMove(dx, dy);
  };
  const up = (event: PointerEvent) => {
    if (!fingers.delete(event.pointerId)) return;
    if (fingers.size === 0) endMotion();
    startPinch();
  };
  // Some browsers scroll or go back by gesture unless the touch event is cancelled. A pen's button would open a menu.
  const refuse = (event: Event) => {
    if (event.cancelable && !isOnButton(event)) event.preventDefault();
  };

  const release = listen(
    surface,
    {
      pointerdown: down,
      pointermove: move,
      pointerup: up,
      pointercancel: up,
      lostpointercapture: up,
      touchstart: refuse,
      contextmenu: refuse,
    },
    { passive: false },
  );
  return () => {
    endMotion();
    release();
  };
}
