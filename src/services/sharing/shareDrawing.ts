import { type PictureOutcome, sharePicture } from '../../device/sharePicture';
import { type ShareChannel, TrackingEvent } from '../../records/tracking';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { service } from '../../registry/services';
import { picture } from '../../ui/pictures/picture';

const size = { width: 512, height: 531 };
const mark = { x: 422, y: 491.67, width: 80, height: 30 };

/** Offers a drawing's picture to the device's other apps. Fails when it can't be offered at all. */
export async function shareDrawing(png: Uint8Array): Promise<PictureOutcome> {
  const plain = new Blob([png as Uint8Array<ArrayBuffer>], { type: 'image/png' });
  const marked = await addWatermark(plain).catch((error) => {
    console.error('The watermark could not be added', error);
    return plain;
  });
  const outcome = await sharePicture(marked, 'scrawlix-drawing');
  logDrawingShare(outcome === 'saved' ? 'save' : 'general');
  return outcome;
}

export function logDrawingShare(channel: ShareChannel): void {
  service(AppAnalytics).logEvent(TrackingEvent.drawingShare, { channel });
}

async function addWatermark(drawing: Blob): Promise<Blob> {
  const watermark = new Image();
  watermark.src = picture('scrawlix_watermark');
  const [paper] = await Promise.all([createImageBitmap(drawing), watermark.decode()]);
  const canvas = Object.assign(document.createElement('canvas'), size);
  const context = canvas.getContext('2d')!;
  context.drawImage(paper, 0, 0);
  context.drawImage(watermark, mark.x, mark.y, mark.width, mark.height);
  return new Promise((resolve, reject) =>
    canvas.toBlob((blob) => (blob ? resolve(blob) : reject(new Error('No picture came of it'))), 'image/png'),
  );
}
