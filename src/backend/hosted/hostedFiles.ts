import { type FirebaseStorage, getDownloadURL, ref, uploadBytes } from 'firebase/storage';
import type { Files } from '../Backend';
import { BackendError } from '../BackendError';
import { fileLimit } from '../shared/protocol';
import { answered } from './hostedError';

const patience = 20_000;

export function hostedFiles(storage: FirebaseStorage, bucket: string): Files {
  storage.maxOperationRetryTime = patience;
  storage.maxUploadRetryTime = patience;
  // A whole address keeps the double slash in the paths of drawings; a mere path would lose it.
  const at = (path: string) => ref(storage, `gs://${bucket}/${path}`);
  return {
    upload: async (path, bytes, meta) => {
      if (bytes.length > fileLimit) throw new BackendError('resource-exhausted', 'The file is too large');
      await answered(uploadBytes(at(path), bytes, meta));
    },
    downloadUrl: (path) => answered(getDownloadURL(at(path))),
  };
}
