export const pngBlob = (png: Uint8Array): Blob =>
  new Blob([png as Uint8Array<ArrayBuffer>], { type: 'image/png' });
