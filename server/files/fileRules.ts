import { BackendError } from '../../src/backend/BackendError';
import { documentPath } from '../../src/records/documentPath';
import type { DocumentSource } from '../documents/DocumentSource';
import type { FileStore } from './FileStore';

/** Data that decides who may store a file. */
interface Known {
  readonly store: Pick<DocumentSource, 'get'>;
  readonly files: Pick<FileStore, 'ownerOf'>;
}

type Rule = (playerId: string, id: string, known: Known) => boolean;

const asMember = (list: unknown, playerId: string) => Array.isArray(list) && list.includes(playerId);

/** Who may store which file. Paths are compared exactly, including the double slash in those of drawings. */
const rules: ReadonlyArray<readonly [path: RegExp, mayWrite: Rule]> = [
  [/^profile\/avatar\/([^/]+)\.png$/, (playerId, id) => id === playerId],
  [
    /^game\/drawings\/\/([^/]+)\.png$/,
    (playerId, id, { store, files }) => {
      const drawing = store.get(documentPath('drawings_v3', id));
      const owner = drawing?.data.pid ?? files.ownerOf(`game/drawings//${id}.png`) ?? playerId;
      return owner === playerId;
    },
  ],
  [
    /^groups\/([^/]+)\.png$/,
    (playerId, id, { store }) => {
      const group = store.get(documentPath('groups', id))?.data;
      // A new group's photo is uploaded before the group is created.
      return !group || asMember(group.ownerIds, playerId) || asMember(group.moderatorIds, playerId);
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

/** Players only store pictures. Anything else could run as a page at the backend's address. */
export function checkFileHeaders(contentType: unknown, cacheControl: string): 'image/png' {
  if (contentType !== 'image/png') throw new BackendError('invalid-argument', 'Only PNG pictures are stored');
  if (!/^[\w=, -]+$/.test(cacheControl)) throw new BackendError('invalid-argument', 'Not a cache rule');
  return contentType;
}
