import { Camera, MediaTypeSelection } from '@capacitor/camera';
import { Capacitor } from '@capacitor/core';

export type PhotoSource = 'gallery' | 'camera';

const side = 256;
const size = { quality: 80, targetWidth: 1024, targetHeight: 1024 };

/** In a browser the player has to tap a file field: it opens at no other sign. */
export const choosesPhotosAsFiles = (): boolean => !Capacitor.isNativePlatform();

/** The address of a picture of the player's choice; nothing when they changed their mind. */
export async function pickPhoto(source: PhotoSource): Promise<string | undefined> {
  const photo = source === 'camera' ? Camera.takePhoto(size) : chooseFromGallery();
  return (await photo.catch(() => undefined))?.webPath;
}

async function chooseFromGallery() {
  const options = { ...size, mediaType: MediaTypeSelection.Photo, limit: 1 };
  return (await Camera.chooseFromGallery(options)).results[0];
}

/** The middle of the picture as a small PNG, upright however the camera was held. */
export async function squarePng(address: string): Promise<Uint8Array> {
  const image = new Image();
  image.src = address;
  await image.decode();
  const cut = Math.min(image.naturalWidth, image.naturalHeight);
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = Math.min(side, cut);
  const context = canvas.getContext('2d')!;
  context.imageSmoothingQuality = 'high';
  const [left, top] = [(image.naturalWidth - cut) / 2, (image.naturalHeight - cut) / 2];
  context.drawImage(image, left, top, cut, cut, 0, 0, canvas.width, canvas.height);
  const file = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/png'));
  if (!file) throw new Error('The picture could not be read');
  return new Uint8Array(await file.arrayBuffer());
}
