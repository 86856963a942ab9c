import { Camera, MediaTypeSelection } from '@capacitor/camera';
import { Capacitor } from '@capacitor/core';
import { canvasPng } from './canvasPng';

export type PhotoSource = 'gallery' | 'camera';

const side = 256;
const size = { quality: 80, targetWidth: 1024, targetHeight: 1024 };

/** True in a browser, which opens its file dialog only when the player taps a file field. */
export const choosesPhotosAsFiles = (): boolean => !Capacitor.isNativePlatform();

/** Returns the address of a picture that the player took or chose, or undefined if they cancelled. */
export async function pickPhoto(source: PhotoSource): Promise<string | undefined> {
  const photo = source === 'camera' ? Camera.takePhoto(size) : chooseFromGallery();
  return (await photo.catch(() => undefined))?.webPath;
}

async function chooseFromGallery() {
  const options = { ...size, mediaType: MediaTypeSelection.Photo, limit: 1 };
  return (await Camera.chooseFromGallery(options)).results[0];
}

/** Returns the middle of the picture as a small PNG, upright even if the camera was turned. */
export async function squarePng(address: string): Promise<Uint8Array> {
  const image = new Image();
  image.src = address;
  await image.decode();
  const { naturalWidth, naturalHeight } = image;
  const cut = Math.min(naturalWidth, naturalHeight);
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = Math.min(side, cut);
  const context = canvas.getContext('2d')!;
  // What is behind a photo mustn't show through it.
  context.fillStyle = '#fff';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.imageSmoothingQuality = 'high';
  const scale = canvas.width / cut;
  const [width, height] = [naturalWidth * scale, naturalHeight * scale];
  // The whole picture, since Safari's engine finds the wrong part of one from a camera that was turned.
  context.drawImage(image, (canvas.width - width) / 2, (canvas.height - height) / 2, width, height);
  return new Uint8Array(await (await canvasPng(canvas)).arrayBuffer());
}
