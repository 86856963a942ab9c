import { delayMilliseconds } from '../../state/waits';
import { scaleToScreen } from '../units';
import { elementOf, type Target } from './play';
import { prefersReducedMotion } from './prefersReducedMotion';

export interface FlyIn {
  /** Where the icons start. If missing, the whole amount is counted at once. */
  readonly from: Target;
  /** The counter's icon, where they land. */
  readonly to: Target;
  readonly amount: number;
  /** URL of the flying image. */
  readonly icon: string;
  /** Design pixels. */
  readonly size?: number;
  /** Coins fly in a slight curve; experience and points dip first. */
  readonly path?: 'coins' | 'points';
  /** Called for each landing with the amount to add to the counter. */
  readonly onArrive: (amount: number) => void;
}

interface Point {
  readonly x: number;
  readonly y: number;
}

/** More icons would only slow the animation down; each then stands for a larger share of the amount. */
const maxIcons = 40;
/** Started per frame: launching all at once would take too long. */
const iconsAtOnce = 3;
const nextLaunch = 16;
const settleTime = 400;

/**
 * Lets icons fly into a counter, which counts up as they land. Resolves when the last one has landed and the counter
 * rests.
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
  if (!start || prefersReducedMotion()) {
    onArrive(amount);
    return;
  }
  const origin = centreOf(target, stage);
  const takeOff = centreOf(start, stage);
  const move = flight({ x: takeOff.x - origin.x, y: takeOff.y - origin.y }, path);
  const side = scaleToScreen(size);
  const icons = Math.min(Math.ceil(amount), maxIcons);

  const fly = async (index: number) => {
    const share = Math.floor(((index + 1) * amount) / icons) - Math.floor((index * amount) / icons);
    const duration = Math.random() * 1000 + 200;
    const image = document.createElement('img');
    image.src = icon;
    image.alt = '';
    image.style.cssText = `position:absolute;z-index:200;pointer-events:none;width:${side}px;height:${side}px;
      left:${origin.x - side / 2}px;top:${origin.y - side / 2}px;will-change:translate`;
    stage.append(image);
    move(image, duration);
    await delayMilliseconds(duration);
    image.remove();
    if (target.isConnected) onArrive(share);
  };
  const flights: Promise<void>[] = [];
  while (flights.length < icons) {
    if (flights.length > 0 && flights.length % iconsAtOnce === 0) await delayMilliseconds(nextLaunch);
    flights.push(fly(flights.length));
  }
  await Promise.all(flights);
  await delayMilliseconds(settleTime);
}

function centreOf(element: Element, stage: Element): Point {
  const [box, frame] = [element.getBoundingClientRect(), stage.getBoundingClientRect()];
  return { x: box.x + box.width / 2 - frame.x, y: box.y + box.height / 2 - frame.y };
}

/**
 * Moves an element from `p` to its final position on a Bézier curve. The two axes are animated by different CSS
 * properties, since each needs its own easing.
 */
function flight(p: Point, path: 'coins' | 'points'): (element: Element, duration: number) => void {
  const [one, two] =
    path === 'coins'
      ? [
          { x: p.x + 100, y: p.y + 67 },
          { x: p.x * 0.67 + 100, y: p.y * 0.67 + 67 },
        ]
      : [
          { x: p.x + scaleToScreen(10), y: p.y + scaleToScreen(100) },
          { x: p.x / 2, y: p.y + scaleToScreen(200) },
        ];
  const across = easingOf(p.x, one.x, two.x);
  const down = easingOf(p.y, one.y, two.y);
  return (element, duration) => {
    element.animate([{ translate: `${p.x}px` }, { translate: '0' }], {
      duration,
      easing: across,
      fill: 'both',
    });
    element.animate([{ transform: `translateY(${p.y}px)` }, { transform: 'translateY(0)' }], {
      duration,
      easing: down,
      fill: 'both',
    });
  };
}

/**
 * Returns the easing that moves one coordinate to 0 along the curve. Time passes evenly, so its control points are at
 * one and two thirds.
 */
function easingOf(start: number, one: number, two: number): string {
  const [first, second] = [one, two].map((at) => (1 - at / (start || 1)).toFixed(4));
  return `cubic-bezier(0.3333, ${first}, 0.6667, ${second})`;
}
