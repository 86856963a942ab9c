import type { TransactionOptions } from '@firestore-emulator/proto/dist/google/firestore/v1/common.js';
import { Document } from '@firestore-emulator/proto/dist/google/firestore/v1/document.js';
import {
  type BatchGetDocumentsRequest,
  BatchGetDocumentsResponse,
  TargetChangeTargetChangeType as ChangeType,
  type CommitRequest,
  CommitResponse,
  type ListenRequest,
  ListenResponse,
  type RollbackRequest,
  type RunQueryRequest,
  RunQueryResponse,
  type Target,
  TargetChange,
  UnimplementedFirestoreService,
} from '@firestore-emulator/proto/dist/google/firestore/v1/firestore.js';
import type { StructuredQuery } from '@firestore-emulator/proto/dist/google/firestore/v1/query.js';
import {
  DocumentChange,
  DocumentDelete,
  type Write as ProtoWrite,
  WriteResult,
} from '@firestore-emulator/proto/dist/google/firestore/v1/write.js';
import { Empty } from '@firestore-emulator/proto/dist/google/protobuf/empty.js';
import { Status } from '@firestore-emulator/proto/dist/google/rpc/status.js';
import {
  status as codes,
  type Metadata,
  Server,
  ServerCredentials,
  type ServerDuplexStream,
  type ServerUnaryCall,
  type ServerWritableStream,
  type sendUnaryData,
} from '@grpc/grpc-js';
import { deleteField, type StoredMap } from '../../../src/backend/Documents';
import { arrange, matches } from '../../../src/backend/shared/queries';
import { valueAt } from '../../../src/backend/shared/values';
import { applyWrite } from '../../../src/backend/shared/writes';
import { Timestamp } from '../../../src/backend/Timestamp';
import { collectionName, type StoredKinds } from '../../documents/DocumentStore';
import { missingIndex } from '../../documents/missingIndex';
import { readQuery } from './protoQuery';
import { fieldPath, fromFields, toFields, toProtoTime } from './protoValues';

interface Stored {
  readonly data: StoredMap;
  readonly changed: Timestamp;
}

interface Watch {
  /** Returns the names of the documents that currently match. */
  find(): string[];
  readonly shown: Map<string, Stored>;
}

type Lines = ServerDuplexStream<ListenRequest, ListenResponse>;

export interface StandInOptions {
  /** Queries over several fields fail unless their index is listed here. */
  readonly kinds: StoredKinds;
  /** Returns true if phones may read this path. They may never write. */
  readonly mayRead: (path: string) => boolean;
}

class Refusal extends Error {
  constructor(
    readonly code: codes,
    readonly details: string,
  ) {
    super(details);
  }
}

/**
 * Simulates the database of a hosted project in memory, with the parts of its protocol that the game uses. So the
 * project's real packages for phones and functions can be tested without a project.
 */
export class StandInProject {
  private readonly documents = new Map<string, Stored>();
  private readonly lines = new Map<Lines, Map<number, Watch>>();
  private readonly server = new Server();
  private clock = Timestamp.now().seconds * 1e6;
  /** Transactions run one after the other, so they never conflict. */
  private turn = Promise.resolve();
  private readonly transactions = new Map<string, () => void>();
  /** Number of documents that were read, each of which a real project bills. */
  reads = 0;
  /** Paths whose changes aren't sent to watches. */
  readonly unheard = new Set<string>();

  constructor(private readonly options: StandInOptions) {}

  async start(): Promise<number> {
    this.server.addService(UnimplementedFirestoreService.definition, {
      BatchGetDocuments: this.readDocuments.bind(this),
      RunQuery: this.runQuery.bind(this),
      Commit: this.answerCommit.bind(this),
      Rollback: this.answerRollback.bind(this),
      Listen: this.answerWatches.bind(this),
    });
    return new Promise((resolve, reject) => {
      this.server.bindAsync('127.0.0.1:0', ServerCredentials.createInsecure(), (error, port) =>
        error ? reject(error) : resolve(port),
      );
    });
  }

  stop(): void {
    this.server.forceShutdown();
  }

  private async readDocuments(
    call: ServerWritableStream<BatchGetDocumentsRequest, BatchGetDocumentsResponse>,
  ): Promise<void> {
    const { has_new_transaction: isNew, new_transaction: wish } = call.request;
    if (!isFunction(call)) {
      try {
        for (const name of call.request.documents) this.checkRead(name);
      } catch (error) {
        call.emit('error', error);
        return;
      }
    }
    const transaction = isNew ? await this.begin(wish) : undefined;
    if (transaction) call.write(new BatchGetDocumentsResponse({ transaction }));
    for (const name of call.request.documents) {
      const stored = this.documents.get(name);
      const found = stored ? { found: toDocument(name, stored) } : { missing: name };
      this.reads += 1;
      call.write(new BatchGetDocumentsResponse({ ...found, read_time: toProtoTime(this.now()) }));
    }
    call.end();
  }

  private async runQuery(call: ServerWritableStream<RunQueryRequest, RunQueryResponse>): Promise<void> {
    const {
      parent,
      structured_query: asked,
      has_new_transaction: isNew,
      new_transaction: wish,
    } = call.request;
    const transaction = isNew ? await this.begin(wish) : undefined;
    if (transaction) call.write(new RunQueryResponse({ transaction }));
    try {
      const read_time = toProtoTime(this.now());
      for (const name of this.search(parent, asked)()) {
        const document = toDocument(name, this.documents.get(name)!);
        this.reads += 1;
        call.write(new RunQueryResponse({ document, read_time }));
      }
      call.write(new RunQueryResponse({ read_time }));
      call.end();
    } catch (error) {
      call.emit('error', error);
    }
  }

  private async begin(wish: TransactionOptions): Promise<Uint8Array> {
    if (wish.has_read_only) return Buffer.from('reader');
    const before = this.turn;
    let end = () => {};
    this.turn = new Promise((resolve) => {
      end = resolve;
    });
    await before;
    const id = Buffer.from(crypto.randomUUID());
    this.transactions.set(id.toString(), end);
    return id;
  }

  private end(transaction: Uint8Array): void {
    const id = Buffer.from(transaction).toString();
    this.transactions.get(id)?.();
    this.transactions.delete(id);
  }

  private answerCommit(
    call: ServerUnaryCall<CommitRequest, CommitResponse>,
    answer: sendUnaryData<CommitResponse>,
  ): void {
    try {
      if (!isFunction(call)) throw new Refusal(codes.PERMISSION_DENIED, 'Phones write nothing.');
      answer(null, new CommitResponse(this.commit(call.request.writes)));
    } catch (error) {
      answer(error as Refusal, null);
    }
    this.end(call.request.transaction);
  }

  private answerRollback(call: ServerUnaryCall<RollbackRequest, Empty>, answer: sendUnaryData<Empty>): void {
    this.end(call.request.transaction);
    answer(null, new Empty());
  }

  private answerWatches(call: Lines): void {
    const watches = new Map<number, Watch>();
    this.lines.set(call, watches);
    call.on('data', (request: ListenRequest) => {
      if (!request.has_add_target) {
        watches.delete(request.remove_target);
        tell(call, ChangeType.REMOVE, [request.remove_target]);
        return;
      }
      const target = request.add_target;
      const id = target.target_id;
      tell(call, ChangeType.ADD, [id]);
      try {
        watches.set(id, this.open(target));
      } catch (error) {
        const { code, details } = error as Refusal;
        tell(call, ChangeType.REMOVE, [id], { cause: new Status({ code, message: details }) });
        return;
      }
      // A client that resumes a watch still has the old result.
      if (target.has_query && target.has_read_time) tell(call, ChangeType.RESET, [id]);
      const asked = target.has_documents ? target.documents.documents : [];
      for (const name of asked) if (!this.documents.has(name)) this.takeAway(call, id, name);
      this.show(call, watches);
      const now = toProtoTime(this.now());
      tell(call, ChangeType.CURRENT, [id], { read_time: now });
      tell(call, ChangeType.NO_CHANGE, [], { read_time: now });
    });
    call.on('end', () => call.end());
    call.on('close', () => this.lines.delete(call));
  }

  private now(): Timestamp {
    return new Timestamp(Math.floor(this.clock / 1e6), (this.clock % 1e6) * 1000);
  }

  private open(target: Target): Watch {
    const shown = new Map<string, Stored>();
    if (target.has_documents) {
      const names = target.documents.documents;
      for (const name of names) this.checkRead(name);
      return { shown, find: () => names.filter((name) => this.documents.has(name)) };
    }
    const { parent, structured_query: asked } = target.query;
    this.checkRead(`${parent}/${asked.from[0]?.collection_id}/*`);
    return { shown, find: this.search(parent, asked) };
  }

  private checkRead(name: string): void {
    if (this.options.mayRead(pathOf(name).join('/'))) return;
    throw new Refusal(codes.PERMISSION_DENIED, 'Missing or insufficient permissions.');
  }

  /** Returns a function that runs the query again with each call. */
  private search(parent: string, asked: StructuredQuery): () => string[] {
    const collection = `${parent}/${asked.from[0]?.collection_id}`;
    const query = readQuery(pathOf(collection), asked);
    const kind = this.options.kinds[collectionName(query.collection)];
    const missing = kind && missingIndex(query, kind);
    if (missing) throw new Refusal(codes.FAILED_PRECONDITION, `The query requires an index: ${missing}`);
    if ((query.where ?? []).filter(({ is }) => is === 'array-contains').length > 1) {
      throw new Refusal(codes.INVALID_ARGUMENT, 'Only one list can be looked into.');
    }
    return () => {
      const below = [...this.documents].filter(([name]) => parentOf(name) === collection);
      const found = below.map(([name, { data }]) => ({ id: name.slice(collection.length + 1), data }));
      return arrange(
        query,
        found.filter((document) => matches(query, document)),
      ).map(({ id }) => `${collection}/${id}`);
    };
  }

  private commit(writes: readonly ProtoWrite[]): {
    commit_time: ReturnType<typeof toProtoTime>;
    write_results: WriteResult[];
  } {
    this.clock += 1000;
    const now = this.now();
    for (const write of writes) {
      if (write.has_update) {
        const { name, fields } = write.update;
        const data = fromFields(fields);
        const masked = write.has_update_mask ? write.update_mask.field_paths.map(fieldPath) : undefined;
        const changes = masked?.map((path) => [path, valueAt(data, path) ?? deleteField()] as const);
        const before = this.documents.get(name)?.data;
        const after = changes
          ? applyWrite(before, { kind: 'update', path: pathOf(name), changes }, now)
          : data;
        this.documents.set(name, { data: after!, changed: now });
      } else this.documents.delete(write.delete);
    }
    for (const [call, watches] of this.lines) {
      this.show(call, watches);
      tell(call, ChangeType.NO_CHANGE, [], { read_time: toProtoTime(now) });
    }
    const results = writes.map(() => new WriteResult({ update_time: toProtoTime(now) }));
    return { commit_time: toProtoTime(now), write_results: results };
  }

  /** Sends all changes to the watches of a connection. */
  private show(call: Lines, watches: ReadonlyMap<number, Watch>): void {
    for (const [id, { find, shown }] of watches) {
      const names = find();
      for (const name of names) {
        const stored = this.documents.get(name)!;
        if (shown.get(name) === stored || this.unheard.has(pathOf(name).join('/'))) continue;
        shown.set(name, stored);
        const change = new DocumentChange({ document: toDocument(name, stored), target_ids: [id] });
        call.write(new ListenResponse({ document_change: change }));
      }
      for (const name of [...shown.keys()].filter((known) => !names.includes(known))) {
        shown.delete(name);
        this.takeAway(call, id, name);
      }
    }
  }

  private takeAway(call: Lines, id: number, name: string): void {
    const stored = this.documents.get(name);
    const removed_target_ids = [id];
    const news = stored
      ? { document_change: new DocumentChange({ document: toDocument(name, stored), removed_target_ids }) }
      : {
          document_delete: new DocumentDelete({
            document: name,
            removed_target_ids,
            read_time: toProtoTime(this.now()),
          }),
        };
    call.write(new ListenResponse(news));
  }
}

const isFunction = ({ metadata }: { readonly metadata: Metadata }) =>
  metadata.get('authorization').includes('Bearer owner');

const parentOf = (name: string) => name.slice(0, name.lastIndexOf('/'));

/** Removes the names of the project and its database from a path. */
const pathOf = (name: string) => name.split('/').slice(5);

const toDocument = (name: string, { data, changed }: Stored) =>
  new Document({
    name,
    fields: toFields(data),
    create_time: toProtoTime(changed),
    update_time: toProtoTime(changed),
  });

function tell(
  call: Lines,
  type: ChangeType,
  targets: number[],
  more: Pick<Partial<TargetChange>, 'cause' | 'read_time'> = {},
): void {
  const change = new TargetChange({ target_change_type: type, target_ids: targets, ...more });
  call.write(new ListenResponse({ target_change: change }));
}
