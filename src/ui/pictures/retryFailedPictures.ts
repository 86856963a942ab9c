/** Milliseconds before each retry. After the last one the picture counts as missing. */
const waits = [1000, 2000, 4000, 8000, 15_000, 30_000];

/**
 * Retries images that failed to load, and hides them meanwhile, so that a bad connection doesn't leave broken images.
 */
export function retryFailedPictures(): void {
  const tries = new WeakMap<EventTarget, number>();
  const onImage = (type: 'load' | 'error', react: (image: HTMLImageElement) => void) =>
    document.addEventListener(
      type,
      ({ target }) => {
        if (target instanceof HTMLImageElement) react(target);
      },
      // These events don't bubble.
      true,
    );
  onImage('error', (image) => {
    image.dataset.lost = '';
    const tried = tries.get(image) ?? 0;
    const wait = waits[tried];
    if (wait === undefined) return;
    tries.set(image, tried + 1);
    setTimeout(() => {
      const address = image.getAttribute('src');
      if (address && image.isConnected && 'lost' in image.dataset) image.src = address;
    }, wait);
  });
  onImage('load', (image) => {
    delete image.dataset.lost;
    tries.delete(image);
  });
}
