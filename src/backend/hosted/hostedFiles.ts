import { type Functions, httpsCallable } from 'firebase/functions';
import { type FirebaseStorage, getDownloadURL, ref } from 'firebase/storage';
import type { Files } from '../Backend';
import { BackendError } from '../BackendError';
import { type ErrorText, fileLimit, uploadTime } from '../shared/protocol';
import { withTranslatedErrors } from './hostedError';

const piece = 32_768;

/** Base64, since the project's functions only accept text. */
function toBase64(bytes: Uint8Array): string {
  let text = '';
  for (let at = 0; at < bytes.length; at += piece) {
    text += String.fromCharCode(...bytes.subarray(at, at + piece));
  }
  return btoa(text);
}

/** Uploads go through the project's functions, since the right to store a picture depends on documents. */
export function hostedFiles(storage: FirebaseStorage, bucket: string, functions: Functions): Files {
  storage.maxOperationRetryTime = 20_000;
  return {
    upload: async (path, bytes, meta) => {
      if (bytes.length > fileLimit) throw new BackendError('resource-exhausted', 'The file is too large');
      const options = { timeout: uploadTime(bytes.length) };
      const store = httpsCallable<object, ErrorText | null>(functions, 'storeFile', options);
      const { data: error } = await withTranslatedErrors(store({ path, ...meta, bytes: toBase64(bytes) }));
      if (error) throw new BackendError(error.code, error.message, error.details);
    },
    // A full URL keeps the double slash in the paths of drawings; a plain path would lose it.
    downloadUrl: (path) => withTranslatedErrors(getDownloadURL(ref(storage, `gs://${bucket}/${path}`))),
  };
}
