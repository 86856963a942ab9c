import { scaleToScreen } from '../units';
import { prefersCalm } from './calm';
import { elementOf, type Target } from './play';

export interface FlyIn {
  /** Where the icons take off; without it the amount is counted at once. */
  readonly from: Target;
  /** The counter's icon, where they land. */
  readonly to: Target;
  readonly amount: number;
  /** Address of the picture that flies. */
  readonly icon: string;
  /** Design pixels. */
  readonly size?: number;
  /** Coins go straight in a light curve; experience and points dip first. */
  readonly path?: 'coins' | 'points';
  /** For each landing: count this much more and play the counter's pulse. */
  readonly onArrive: (amount: number) => void;
}

interface Point {
  readonly x: number;
  readonly y: number;
}

/** More icons than this at once would only cost frames; the rest lands with them. */
const mostIcons = 40;
const steps = 14;

/**
 * Lets icons fly into a counter, which counts up as they land.
 * Resolves when the last one has landed and settled.
 */
export async function flyIn({
  from,
  to,
  amount,
  icon,
  size = 24,
  path = 'coins',
  onArrive,
}: FlyIn): Promise<void> {
  const [start, target] = [elementOf(from), elementOf(to)];
  if (amount < 1 || !target) return;
  const stage = target.closest<HTMLElement>('[data-stage]') ?? document.body;
  if (!start || prefersCalm()) {
    onArrive(amount);
    return;
  }
  const origin = centreOf(target, stage);
  const takeOff = centreOf(start, stage);
  const points = curve({ x: takeOff.x - origin.x, y: takeOff.y - origin.y }, path);
  const icons = Math.min(Math.ceil(amount), mostIcons);

  const flights = Array.from({ length: icons }, (_, index) => {
    const share = Math.floor(((index + 1) * amount) / icons) - Math.floor((index * amount) / icons);
    const duration = Math.random() * 1000 + 200;
    const image = document.createElement('img');
    image.src = icon;
    image.alt = '';
    const side = scaleToScreen(size);
    image.style.cssText = `position:absolute;z-index:200;pointer-events:none;width:${side}px;height:${side}px;
      left:${origin.x - side / 2}px;top:${origin.y - side / 2}px;will-change:translate`;
    stage.append(image);
    const frames = points.map(({ x, y }) => ({ translate: `${x}px ${y}px` }));
    image.animate(frames, { duration, fill: 'both' });
    setTimeout(() => {
      image.remove();
      if (target.isConnected) onArrive(share);
    }, duration);
    return duration;
  });
  await new Promise((resolve) => setTimeout(resolve, Math.max(...flights) + 400));
}

function centreOf(element: Element, stage: Element): Point {
  const [box, frame] = [element.getBoundingClientRect(), stage.getBoundingClientRect()];
  return { x: box.x + box.width / 2 - frame.x, y: box.y + box.height / 2 - frame.y };
}

/** Points on the way from `p` to the origin. */
function curve(p: Point, path: 'coins' | 'points'): Point[] {
  const controls =
    path === 'coins'
      ? [{ x: p.x + 150, y: p.y + 100 }]
      : [
          { x: p.x + scaleToScreen(10), y: p.y + scaleToScreen(100) },
          { x: p.x / 2, y: p.y + scaleToScreen(200) },
        ];
  const knots = [p, ...controls, { x: 0, y: 0 }];
  return Array.from({ length: steps + 1 }, (_, step) => pointOn(knots, step / steps));
}

/** A point of a Bézier curve of any degree, by repeated halving of its control lines. */
function pointOn(knots: readonly Point[], t: number): Point {
  let points = [...knots];
  while (points.length > 1) {
    points = points.slice(1).map((next, index) => {
      const point = points[index]!;
      return { x: point.x + (next.x - point.x) * t, y: point.y + (next.y - point.y) * t };
    });
  }
  return points[0]!;
}
