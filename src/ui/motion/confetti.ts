import { shuffled } from '../../random';
import { beginMotion, delayMilliseconds } from '../../state/waits';
import { scaleToScreen } from '../units';
import { prefersReducedMotion } from './prefersReducedMotion';

const colors = ['#FF4B55', '#FF9803', '#FFC72E', '#3CE179', '#34AAFF', '#A06BFF', '#FF5FA8'];
const resultColors = ['#0DBAFF', '#FF37CA', '#FF3932', '#FF9803', '#FBDD00', '#0DFF7D'];

/**
 * Options of one shot: up from both lower corners, or down from the upper edge. Both keep to the sides, so that the
 * text in the middle stays readable.
 */
const sources = {
  corners: () =>
    [
      [88, 0.03],
      [92, 0.97],
    ].map(([angle, x]) => ({
      particleCount: 14,
      angle,
      spread: 12,
      startVelocity: scaleToScreen(56),
      gravity: 0.9,
      ticks: 220,
      scalar: scaleToScreen(1.1),
      origin: { x, y: 0.78 },
      colors,
    })),
  top: () =>
    [0, 0.88].map((side) => ({
      particleCount: 3,
      angle: 270,
      spread: 30,
      startVelocity: scaleToScreen(14),
      gravity: 0.55,
      ticks: 260,
      scalar: scaleToScreen(1.2),
      origin: { x: side + 0.12 * Math.random(), y: -0.06 },
      // The pieces of a shot use the colours in order.
      colors: shuffled(resultColors, Math.random),
    })),
};

const loadLibrary = async () => (await import('canvas-confetti')).default;

/**
 * Starts the confetti worker in advance, since that takes longer than a frame. If the library can't be loaded, there
 * is just no confetti.
 */
export async function prepareConfetti(): Promise<void> {
  const library = await loadLibrary().catch(() => undefined);
  library?.create(document.createElement('canvas'), { useWorker: true });
}

/** The page on top, so that popups and the next page cover the confetti. */
function confettiPlace(): Element | null {
  const pages = document.querySelectorAll('[data-stage] [data-route]');
  return pages[pages.length - 1] ?? document.querySelector('[data-stage]');
}

let last: HTMLCanvasElement | undefined;

/**
 * Returns the last confetti's canvas again if it's free and fits. A canvas holds 4 MB of graphics memory, which the
 * worker frees only several celebrations later.
 */
function confettiCanvas({ clientWidth: width, clientHeight: height }: Element): HTMLCanvasElement {
  // Firefox lets a worker draw only one confetti on a canvas.
  const isReusable = !navigator.userAgent.includes('Firefox');
  if (isReusable && last && !last.parentNode && last.width === width && last.height === height) return last;
  last = document.createElement('canvas');
  Object.assign(last, { width, height });
  last.style.cssText = 'position:absolute;inset:0;width:100%;height:100%;z-index:90;pointer-events:none';
  return last;
}

/**
 * Throws confetti for this long; the last pieces then fall out of the screen. Returns a function that ends it early.
 * A popup has to pass itself as `place`, or it covers its own confetti.
 */
export function startConfetti(
  milliseconds: number,
  from: keyof typeof sources = 'corners',
  place = confettiPlace(),
): () => void {
  if (!place || prefersReducedMotion()) return () => {};
  const canvas = confettiCanvas(place);
  place.append(canvas);
  let over = false;
  let reset = () => {};
  const endMotion = beginMotion();
  const stop = () => {
    if (over) return;
    over = true;
    endMotion();
    reset();
    canvas.remove();
  };
  void loadLibrary()
    .then(async (library) => {
      if (over) return;
      const fire = library.create(canvas, { useWorker: true });
      reset = () => fire.reset();
      const end = performance.now() + milliseconds;
      const shots: Promise<unknown>[] = [];
      do {
        for (const options of sources[from]()) {
          const shot = fire(options);
          if (shot) shots.push(shot);
        }
        await delayMilliseconds(120);
      } while (!over && performance.now() < end);
      await Promise.all(shots);
      stop();
    })
    .catch(stop);
  return stop;
}
