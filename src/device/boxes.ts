import { type DBSchema, openDB } from 'idb';
import { filter, map, type Observable, Subject, startWith, switchMap } from 'rxjs';
import type { Timestamp } from '../backend/Timestamp';
import { loadOnce } from '../state/loadOnce';
import { type FieldValue, readFields, writeFields } from './boxRecord';

/** The last messages of a conversation that were read on this device. */
export interface ChatLogRecord {
  readonly id: string;
  readonly lastRead: string;
  readonly readTime: Timestamp;
  readonly lastReadUpdate?: string;
  readonly updateReadTime?: Timestamp;
}

/** The player's progress within the current level of an event. */
export interface EventProgress {
  readonly started: boolean;
  /** Number of the level to which the other fields belong. */
  readonly levelMarker: number;
  readonly timerSeconds?: number;
  readonly replayPosition?: number;
  readonly isExtended?: boolean;
}

interface BoxRecords {
  chat_log: ChatLogRecord;
  group_chat_log: ChatLogRecord;
  __guessRushEvent: EventProgress;
}
export type BoxName = keyof BoxRecords;

interface RecordAdapter<Record> {
  readonly typeId: number;
  readonly fields: ReadonlyArray<{
    readonly key: keyof Record & string;
    readonly required: boolean;
    readonly kind: FieldValue['kind'];
  }>;
}

const chatLog: RecordAdapter<ChatLogRecord> = {
  typeId: 0,
  fields: [
    { key: 'id', required: true, kind: 'text' },
    { key: 'lastRead', required: true, kind: 'text' },
    { key: 'readTime', required: true, kind: 'time' },
    { key: 'lastReadUpdate', required: false, kind: 'text' },
    { key: 'updateReadTime', required: false, kind: 'time' },
  ],
};
const eventProgress: RecordAdapter<EventProgress> = {
  typeId: 1,
  fields: [
    { key: 'started', required: true, kind: 'boolean' },
    { key: 'levelMarker', required: true, kind: 'integer' },
    { key: 'timerSeconds', required: false, kind: 'integer' },
    { key: 'replayPosition', required: false, kind: 'integer' },
    { key: 'isExtended', required: false, kind: 'boolean' },
  ],
};
export const recordAdapters: { readonly [Name in BoxName]: RecordAdapter<BoxRecords[Name]> } = {
  chat_log: chatLog,
  group_chat_log: chatLog,
  __guessRushEvent: eventProgress,
};

interface BoxDatabase extends DBSchema {
  records: { key: [box: string, key: string]; value: { typeId: number; bytes: Uint8Array } };
}
const openDatabase = loadOnce(() =>
  openDB<BoxDatabase>('boxes', 1, {
    upgrade: (created) => {
      created.createObjectStore('records');
    },
  }),
);

/** A persistent map from a key to records of one type. */
export interface Box<Record> {
  get(key: string): Promise<Record | undefined>;
  put(key: string, record: Record): Promise<void>;
  delete(key: string): Promise<void>;
  keys(): Promise<string[]>;
  /** Emits the current record, then every change. */
  watch(key: string): Observable<Record | undefined>;
}

const changed = new Subject<readonly [box: string, key: string]>();

export function openBox<Name extends BoxName>(name: Name): Box<BoxRecords[Name]> {
  type Record = BoxRecords[Name];
  const adapter: RecordAdapter<Record> = recordAdapters[name];
  const box: Box<Record> = {
    async get(key) {
      const stored = await (await openDatabase()).get('records', [name, key]);
      return stored && decode(adapter, stored.bytes);
    },
    async put(key, record) {
      await (await openDatabase()).put(
        'records',
        { typeId: adapter.typeId, bytes: encode(adapter, record) },
        [name, key],
      );
      changed.next([name, key]);
    },
    async delete(key) {
      await (await openDatabase()).delete('records', [name, key]);
      changed.next([name, key]);
    },
    async keys() {
      const keys = await (await openDatabase()).getAllKeys('records', IDBKeyRange.bound([name], [name, []]));
      return keys.map(([, key]) => key);
    },
    watch: (key) =>
      changed.pipe(
        filter(([box, changedKey]) => box === name && changedKey === key),
        map(() => undefined),
        startWith(undefined),
        switchMap(() => box.get(key)),
      ),
  };
  return box;
}

export function encode<Record extends object>(adapter: RecordAdapter<Record>, record: Record): Uint8Array {
  return writeFields(
    adapter.fields.map(({ key, kind }) => ({ kind, value: record[key] ?? null }) as FieldValue),
  );
}

export function decode<Record extends object>(adapter: RecordAdapter<Record>, bytes: Uint8Array): Record {
  const values = readFields(bytes);
  const record: { [key: string]: unknown } = {};
  adapter.fields.forEach(({ key, required, kind }, number) => {
    const field = values.get(number);
    if (!field || field.value === null) {
      if (required) throw new Error(`The stored record has no ${key}`);
      return;
    }
    if (field.kind !== kind) throw new Error(`The stored ${key} is of another kind`);
    record[key] = field.value;
  });
  return record as Record;
}
