import type { ShareChannel } from '../records/tracking';
import { shareDrawing } from '../services/sharing/shareDrawing';
import { showToast } from '../ui/overlays/toasts';
import { smallPicture } from '../ui/pictures/picture';

/**
 * Shares a drawing's picture as soon as it is ready, and tells the player if it was saved or if that failed. `onReady`
 * is called right before the device's share sheet opens, or when there is nothing to share.
 */
export async function offerDrawing(
  drawingId: string,
  painted: Promise<Uint8Array | undefined>,
  onReady: () => void,
  channel?: ShareChannel,
): Promise<void> {
  try {
    const png = await painted;
    if (!png) throw new Error('There is no picture to share');
    if ((await shareDrawing(drawingId, png, onReady, channel)) !== 'saved') return;
    const icon = <img src={smallPicture('color_palette')} alt="" />;
    showToast('Image saved successfully!', { isDone: true, icon });
  } catch (error) {
    onReady();
    console.error('A drawing could not be shared', error);
    showToast('Your drawing could not be shared.');
  }
}
