import { scaleToScreen } from '../units';
import { prefersCalm } from './calm';

const colors = ['#FF4B55', '#FF9803', '#FFC72E', '#3CE179', '#34AAFF', '#A06BFF', '#FF5FA8'];

/**
 * Confetti from both lower corners for as long as told; the last pieces then fall out of sight.
 * Answers how to end it early.
 */
export function startConfetti(milliseconds: number): () => void {
  const stage = document.querySelector('[data-stage]');
  if (!stage || prefersCalm()) return () => {};
  const canvas = document.createElement('canvas');
  canvas.style.cssText = 'position:absolute;inset:0;width:100%;height:100%;z-index:190;pointer-events:none';
  stage.append(canvas);
  let over = false;
  let reset = () => {};
  const stop = () => {
    over = true;
    reset();
    canvas.remove();
  };
  void import('canvas-confetti')
    .then(async ({ default: library }) => {
      if (over) return;
      const fire = library.create(canvas, { resize: true, useWorker: true });
      reset = () => fire.reset();
      const end = performance.now() + milliseconds;
      const shots: Promise<unknown>[] = [];
      do {
        for (const [angle, x] of [
          [62, 0],
          [118, 1],
        ] as const) {
          const shot = fire({
            particleCount: 14,
            angle,
            spread: 50,
            startVelocity: scaleToScreen(56),
            gravity: 0.9,
            ticks: 220,
            scalar: scaleToScreen(1.1),
            origin: { x, y: 0.78 },
            colors,
          });
          if (shot) shots.push(shot);
        }
        await new Promise((resolve) => setTimeout(resolve, 120));
      } while (!over && performance.now() < end);
      await Promise.all(shots);
      if (!over) stop();
    })
    .catch(stop);
  return stop;
}
