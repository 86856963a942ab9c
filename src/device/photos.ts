import { Camera, MediaTypeSelection } from '@capacitor/camera';

const side = 256;
const size = { quality: 80, targetWidth: 1024, targetHeight: 1024, webUseInput: true };

/** Fetches what choosing needs: a browser that waits for it forgets that the player has tapped. */
export function preparePhotos(): void {
  Camera.checkPermissions().catch(() => {});
}

/** A square picture of the player's choice as PNG; nothing when they changed their mind. */
export async function pickSquarePhoto(source: 'gallery' | 'camera'): Promise<Uint8Array | undefined> {
  const address = await (source === 'camera' ? takePhoto() : choosePhoto()).catch(() => undefined);
  return address ? squarePng(address) : undefined;
}

async function takePhoto(): Promise<string | undefined> {
  return (await Camera.takePhoto(size)).webPath;
}

async function choosePhoto(): Promise<string | undefined> {
  const { results } = await Camera.chooseFromGallery({
    ...size,
    mediaType: MediaTypeSelection.Photo,
    limit: 1,
  });
  return results[0]?.webPath;
}

/** The middle of the picture. */
async function squarePng(address: string): Promise<Uint8Array> {
  const image = new Image();
  image.src = address;
  await image.decode();
  const cut = Math.min(image.naturalWidth, image.naturalHeight);
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = Math.min(side, cut);
  const [left, top] = [(image.naturalWidth - cut) / 2, (image.naturalHeight - cut) / 2];
  canvas.getContext('2d')?.drawImage(image, left, top, cut, cut, 0, 0, canvas.width, canvas.height);
  URL.revokeObjectURL(address);
  const file = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/png'));
  if (!file) throw new Error('The picture could not be read');
  return new Uint8Array(await file.arrayBuffer());
}
