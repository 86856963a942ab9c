/** True if the player has asked the system for less motion. Only fades and final states are shown then. */
export function prefersReducedMotion(): boolean {
  return typeof matchMedia === 'function' && matchMedia('(prefers-reduced-motion: reduce)').matches;
}

/** The `behavior` to scroll with: smooth, unless the player prefers less motion. */
export const smoothScroll = (): ScrollBehavior => (prefersReducedMotion() ? 'instant' : 'smooth');
