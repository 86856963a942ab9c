/** Milliseconds before each new try; a picture that is not there at all is given up after the last. */
const waits = [1000, 2000, 4000, 8000, 15_000, 30_000];

/** A picture that a bad connection has cost leaves its place empty, and is there soon after the connection is back. */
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
