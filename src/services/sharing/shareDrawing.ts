import { canvasPng } from '../../device/canvasPng';
import { pngBlob } from '../../device/pngBlob';
import { type PictureOutcome, savePicture, sharePicture } from '../../device/sharePicture';
import { type ShareChannel, TrackingEvent } from '../../records/tracking';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { service } from '../../registry/services';
import { inTime } from '../../state/waits';
import { picture } from '../../ui/pictures/picture';

const size = { width: 512, height: 531 };
const mark = { x: 422, y: 491.67, width: 80, height: 30 };

/** Milliseconds. The watermark is a file that a bad connection may hold back. */
const markTimeout = 3000;

/** Pictures for a single network or for the device are twice as wide and high. */
const scaleFor = (channel: ShareChannel) => (channel === 'general' ? 1 : 2);

/**
 * Offers a drawing's picture to the device's other apps, or saves it on the device. Browsers can't open a certain
 * network, so the player chooses it in the share sheet. Fails if the picture can't be offered at all.
 */
export async function shareDrawing(
  drawingId: string,
  png: Uint8Array,
  onReady: () => void,
  channel: ShareChannel = 'general',
): Promise<PictureOutcome> {
  const plain = pngBlob(png);
  const marked = await inTime(markTimeout, addWatermark(plain, scaleFor(channel))).catch((error) =>
    console.error('The watermark could not be added', error),
  );
  const offer = channel === 'save' ? savePicture : sharePicture;
  const outcome = await offer(marked ?? plain, drawingId, onReady);
  logDrawingShare(outcome === 'saved' ? 'save' : channel);
  return outcome;
}

function logDrawingShare(channel: ShareChannel): void {
  service(AppAnalytics).logEvent(TrackingEvent.drawingShare, { channel });
}

async function addWatermark(drawing: Blob, scale: number): Promise<Blob> {
  const watermark = new Image();
  watermark.src = picture('scrawlix_watermark');
  const [paper] = await Promise.all([createImageBitmap(drawing), watermark.decode()]);
  const canvas = document.createElement('canvas');
  canvas.width = size.width * scale;
  canvas.height = size.height * scale;
  const context = canvas.getContext('2d')!;
  context.imageSmoothingEnabled = scale === 1;
  context.scale(scale, scale);
  context.drawImage(paper, 0, 0);
  context.drawImage(watermark, mark.x, mark.y, mark.width, mark.height);
  return canvasPng(canvas);
}
