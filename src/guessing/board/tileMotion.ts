import { prefersReducedMotion } from '../../ui/motion/prefersReducedMotion';
import type { FormerPlace, Offset } from './BoardStage';

const ease = 'cubic-bezier(0.25, 0.1, 0.25, 1)';
const shift = ({ x, y }: Offset) => `${x}px ${y}px`;

/** Into the answer row: a letter of the pool flies, turns blue, swells and settles. */
export function flyTile(tile: HTMLElement, from: FormerPlace): void {
  if (!from.inPool) {
    slideTile(tile, from, 300);
    return;
  }
  letTapsPass(
    tile.animate([{ translate: shift(from) }, { translate: '0 0' }], { duration: 300, easing: ease }),
    tile,
  );
  tile.firstElementChild?.animate([{ background: '#fff', color: '#333' }, {}], {
    duration: 50,
    delay: 300,
    fill: 'backwards',
  });
  raiseDuring(
    tile.animate([{ scale: 1 }, { scale: 1.4 }, { scale: 1 }], { duration: 400, delay: 350 }),
    tile,
    3,
  );
}

/** Within the pool and back to it. */
export function slideTile(tile: HTMLElement, from: Offset, duration = 500): void {
  const slide = tile.animate([{ translate: shift(from) }, { translate: '0 0' }], { duration, easing: ease });
  raiseDuring(slide, tile, 2);
}

/** To its place in the pool. By the end of this time a letter from the answer row is nearly there. */
const passing = 250;
export function returnTile(tile: HTMLElement, from: FormerPlace): void {
  slideTile(tile, from);
  if (!from.inPool) letTapsPass(tile.animate(null, passing), tile);
}

/** On its way a tile flies over others: a quick tap is meant for them. */
function letTapsPass(flight: Animation, tile: HTMLElement): void {
  tile.style.pointerEvents = 'none';
  flight.onfinish = () => {
    tile.style.pointerEvents = '';
  };
}

/** Above all other places while it moves. As part of the movement itself this would cost the page every frame. */
function raiseDuring(movement: Animation, tile: HTMLElement, height: number): void {
  tile.style.zIndex = String(height);
  movement.onfinish = () => {
    tile.style.zIndex = '';
  };
}

/** Two full swings sideways; a blink for players who ask for less motion. */
export function shakeSlot(slot: HTMLElement): void {
  if (prefersReducedMotion()) {
    slot.animate([{ opacity: 0.3 }, { opacity: 1 }], { duration: 400 });
    return;
  }
  const steps = 32;
  const swing = Array.from({ length: steps + 1 }, (_, step) => ({
    translate: `${10 * Math.sin((4 * Math.PI * step) / steps)}px 0`,
  }));
  slot.animate(swing, { duration: 200, delay: 50 });
}
