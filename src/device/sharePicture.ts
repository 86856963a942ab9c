/** What became of a picture that was offered to the device's other apps. */
export type PictureOutcome = 'shared' | 'saved' | 'dismissed';

/** Opens the device's share sheet with one PNG; where there is none the picture is downloaded. */
export async function sharePicture(png: Blob, name: string): Promise<PictureOutcome> {
  const file = new File([png], `${name}.png`, { type: 'image/png' });
  if (navigator.canShare?.({ files: [file] })) {
    try {
      await navigator.share({ files: [file] });
      return 'shared';
    } catch (error) {
      if (error instanceof Error && error.name === 'AbortError') return 'dismissed';
      throw error;
    }
  }
  const link = document.createElement('a');
  link.href = URL.createObjectURL(file);
  link.download = file.name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
  return 'saved';
}
