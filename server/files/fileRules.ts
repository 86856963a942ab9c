import { BackendError } from '../../src/backend/BackendError';
import { documentPath } from '../../src/records/documentPath';
import type { DocumentSource } from '../documents/DocumentSource';
import { isListed } from '../documents/rules/common';
import type { FileStore } from './FileStore';

/** Data that decides who may store a file. */
interface Known {
  readonly store: Pick<DocumentSource, 'get'>;
  readonly files: Pick<FileStore, 'ownerOf'>;
}

type Rule = (playerId: string, id: string, known: Known) => boolean;

/** Who may store which file. Paths are compared exactly, including the double slash in those of drawings. */
const rules: ReadonlyArray<readonly [path: RegExp, mayWrite: Rule]> = [
  [/^profile\/avatar\/([\w-]{1,100})\.png$/, (playerId, id) => id === playerId],
  [
    /^game\/drawings\/\/([\w-]{1,100})\.png$/,
    (playerId, id, { store, files }) => {
      const drawing = store.get(documentPath('drawings_v3', id));
      const owner = drawing?.data.pid ?? files.ownerOf(`game/drawings//${id}.png`) ?? playerId;
      return owner === playerId;
    },
  ],
  [
    /^groups\/([\w-]{1,100})\.png$/,
    (playerId, id, { store }) => {
      const group = store.get(documentPath('groups', id))?.data;
      // A new group's photo is uploaded before the group is created.
      return !group || isListed(group.ownerIds, playerId) || isListed(group.moderatorIds, playerId);
    },
  ],
];

export function checkFileWrite(playerId: string, path: string, known: Known): void {
  for (const [pattern, mayWrite] of rules) {
    const id = pattern.exec(path)?.[1];
    if (id !== undefined && mayWrite(playerId, id, known)) return;
  }
  throw new BackendError('permission-denied', `Not allowed to store ${path}`);
}

/** Bytes with which each PNG begins, up to its width and height. */
const pngStart = Buffer.from([137, 80, 78, 71, 13, 10, 26, 10, 0, 0, 0, 13, 73, 72, 68, 82]);
/** Pixels. The game's pictures have about 500; a small file can have so many that a phone runs out of memory. */
const maxSide = 2048;

export function checkPicture(bytes: Buffer): Buffer {
  const sides = bytes.length < 24 ? [] : [16, 20].map((at) => bytes.readUInt32BE(at));
  const isPng = pngStart.equals(bytes.subarray(0, pngStart.length));
  if (isPng && sides.length > 0 && sides.every((side) => side > 0 && side <= maxSide)) return bytes;
  throw new BackendError('invalid-argument', 'Not a picture of the game');
}

/** Players only store pictures. Anything else could run as a page at the backend's address. */
export function checkFileHeaders(contentType: unknown, cacheControl: string): 'image/png' {
  if (contentType !== 'image/png') throw new BackendError('invalid-argument', 'Only PNG pictures are stored');
  if (!/^[\w=, -]+$/.test(cacheControl)) throw new BackendError('invalid-argument', 'Not a cache rule');
  return contentType;
}
