/** What became of a picture that was offered to the device's other apps. */
export type PictureOutcome = 'shared' | 'saved' | 'dismissed';

const pngFile = (png: Blob, name: string) => new File([png], `${name}.png`, { type: 'image/png' });

/** Opens the device's share sheet with one PNG; where there is none the picture is saved. */
export async function sharePicture(png: Blob, name: string): Promise<PictureOutcome> {
  const file = pngFile(png, name);
  if (!navigator.canShare?.({ files: [file] })) return savePicture(png, name);
  try {
    await navigator.share({ files: [file] });
    return 'shared';
  } catch (error) {
    if (error instanceof Error && error.name === 'AbortError') return 'dismissed';
    throw error;
  }
}

/** Puts a PNG where the device keeps what was downloaded. */
export function savePicture(png: Blob, name: string): PictureOutcome {
  const file = pngFile(png, name);
  const link = document.createElement('a');
  link.href = URL.createObjectURL(file);
  link.download = file.name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
  return 'saved';
}
