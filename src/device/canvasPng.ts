/**
 * Returns what is on the canvas as a PNG. Fails in browsers that keep it secret so that nobody is tracked by it. They
 * would return a white picture or stripes instead, and everybody would see that.
 */
export async function canvasPng(canvas: HTMLCanvasElement): Promise<Blob> {
  if (!canReadCanvases()) throw new Error('This browser keeps secret what is on a canvas');
  const png = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/png'));
  if (!png) throw new Error('The picture could not be made');
  return png;
}

const sample = [40, 90, 200];

/** Some browsers only change colors so little that nobody sees it. Pictures are fine there. */
function canReadCanvases(): boolean {
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = 1;
  const context = canvas.getContext('2d', { willReadFrequently: true })!;
  context.fillStyle = `rgb(${sample})`;
  context.fillRect(0, 0, 1, 1);
  const { data } = context.getImageData(0, 0, 1, 1);
  return sample.every((value, index) => Math.abs(value - data[index]!) < 8);
}
