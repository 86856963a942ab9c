import { prefersReducedMotion } from '../../ui/motion/prefersReducedMotion';
import type { FormerPlace, Offset } from './BoardStage';

const ease = 'cubic-bezier(0.25, 0.1, 0.25, 1)';
const shift = ({ x, y }: Offset) => `${x}px ${y}px`;

/** Moves a tile into the answer row. A letter from the pool flies, turns blue, swells and shrinks again. */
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

/** Moves a tile within the pool or back to it. */
export function slideTile(tile: HTMLElement, from: Offset, duration = 500): void {
  const slide = tile.animate([{ translate: shift(from) }, { translate: '0 0' }], { duration, easing: ease });
  raiseDuring(slide, tile, 2);
}

/** Milliseconds after which a tile from the answer row has nearly reached the pool. */
const passTapsTime = 250;
export function returnTile(tile: HTMLElement, from: FormerPlace): void {
  slideTile(tile, from);
  if (!from.inPool) letTapsPass(tile.animate(null, passTapsTime), tile);
}

/** Disables a flying tile, so that a quick tap reaches the tiles below it. */
function letTapsPass(flight: Animation, tile: HTMLElement): void {
  tile.style.pointerEvents = 'none';
  flight.onfinish = () => {
    tile.style.pointerEvents = '';
  };
}

/** Keeps a tile above all others while it moves. Animating `z-index` would cost a style update in every frame. */
function raiseDuring(movement: Animation, tile: HTMLElement, height: number): void {
  tile.style.zIndex = String(height);
  movement.onfinish = () => {
    tile.style.zIndex = '';
  };
}

/** Shakes a slot sideways. With reduced motion it only blinks. */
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
