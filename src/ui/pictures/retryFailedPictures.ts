/** Milliseconds before each retry. After the last one the picture is missing until the connection comes back. */
const waits = [1000, 2000, 4000, 8000, 15_000, 30_000];
const tries = new WeakMap<HTMLImageElement, number>();

/**
 * Retries images that failed to load, and hides them meanwhile, so that a bad connection doesn't leave broken images.
 */
export function retryFailedPictures(): void {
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
      if (image.isConnected && 'lost' in image.dataset) loadAgain(image);
    }, wait);
  });
  onImage('load', (image) => {
    delete image.dataset.lost;
    tries.delete(image);
  });
}

/** Retries them at once, for when the connection is back. */
export function reloadLostPictures(): void {
  for (const image of document.querySelectorAll<HTMLImageElement>('img[data-lost]')) {
    tries.delete(image);
    loadAgain(image);
  }
}

function loadAgain(image: HTMLImageElement): void {
  const address = image.getAttribute('src');
  if (address) image.src = address;
}
