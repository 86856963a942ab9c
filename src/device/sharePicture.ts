import { Capacitor } from '@capacitor/core';
import { isDismissal } from './shareText';

/** Result of offering a picture to the device's other apps. */
export type PictureOutcome = 'shared' | 'saved' | 'dismissed';

/**
 * Opens the device's share sheet with one PNG, and calls `onReady` right before that. Saves the picture if there is no
 * share sheet. Other apps may still be reading the last picture, or remember it by its name, so each one needs its own
 * `name`.
 */
export async function sharePicture(png: Blob, name: string, onReady: () => void): Promise<PictureOutcome> {
  if (Capacitor.isNativePlatform()) return offerToApps(png, name, onReady);
  const file = new File([png], `${name}.png`, { type: 'image/png' });
  if (!navigator.canShare?.({ files: [file] })) return download(png, onReady);
  onReady();
  try {
    await navigator.share({ files: [file] });
    return 'shared';
  } catch (error) {
    if (isDismissal(error)) return 'dismissed';
    // Browsers allow sharing only shortly after a tap, and a slow phone needs longer for a large drawing.
    if (error instanceof DOMException && error.name === 'NotAllowedError') return download(png, onReady);
    throw error;
  }
}

/**
 * Saves a PNG among the phone's photos, or among a browser's downloads. Players may refuse access to their photos, and
 * browsers inside other apps save nothing; then other apps are offered, which may save it.
 */
export async function savePicture(png: Blob, name: string, onReady: () => void): Promise<PictureOutcome> {
  if (!Capacitor.isNativePlatform()) {
    return ignoresDownloads() ? sharePicture(png, name, onReady) : download(png, onReady);
  }
  try {
    await addToPhotos(png);
  } catch (error) {
    console.warn('The picture cannot be added to the photos', error);
    return offerToApps(png, name, onReady);
  }
  onReady();
  return 'saved';
}

/**
 * Tells browsers inside other apps by their names, since none reports what becomes of a download: Android's have "wv",
 * and those of iPhones lack "Safari", as does a game that was put on the home screen.
 */
function ignoresDownloads(): boolean {
  const { userAgent } = navigator;
  const isOnHomeScreen = 'standalone' in navigator && navigator.standalone === true;
  return /; wv\)/.test(userAgent) || (/AppleWebKit(?!.*Safari)/.test(userAgent) && !isOnHomeScreen);
}

function download(png: Blob, onReady: () => void): PictureOutcome {
  if (ignoresDownloads()) throw new Error('This browser saves no pictures');
  onReady();
  const link = document.createElement('a');
  link.href = URL.createObjectURL(png);
  link.download = 'scrawlix-drawing.png';
  // Some browsers open the picture instead of saving it. That must not replace the game.
  link.target = '_blank';
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
  return 'saved';
}

const album = 'Scrawlix Me';

async function addToPhotos(png: Blob): Promise<void> {
  const [{ Media }, data] = await Promise.all([import('@capacitor-community/media'), base64(png)]);
  const path = `data:image/png;base64,${data}`;
  if (Capacitor.getPlatform() === 'ios') {
    await Media.savePhoto({ path });
    return;
  }
  // Android saves photos only in albums. Creating one fails if it exists already.
  await Media.createAlbum({ name: album }).catch(() => {});
  const albums = await Media.getAlbumsPath();
  await Media.savePhoto({ path, albumIdentifier: `${albums.path}/${album}` });
}

/** Writes the picture to a file, since other apps only accept files. */
async function offerToApps(png: Blob, name: string, onReady: () => void): Promise<PictureOutcome> {
  const [{ Directory, Filesystem }, { Share }, data] = await Promise.all([
    import('@capacitor/filesystem'),
    import('@capacitor/share'),
    base64(png),
  ]);
  const { uri } = await Filesystem.writeFile({ path: `${name}.png`, data, directory: Directory.Cache });
  onReady();
  try {
    await Share.share({ files: [uri] });
    return 'shared';
  } catch (error) {
    if (isDismissal(error)) return 'dismissed';
    throw error;
  }
}

function base64(file: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result).replace(/^.*,/, ''));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });
}
