import { Document } from '@firestore-emulator/proto/dist/google/firestore/v1/document.js';
import {
  type BatchGetDocumentsRequest,
  BatchGetDocumentsResponse,
  TargetChangeTargetChangeType as ChangeType,
  type CommitRequest,
  CommitResponse,
  type ListenRequest,
  ListenResponse,
  type Target,
  TargetChange,
  UnimplementedFirestoreService,
  type WriteRequest,
  WriteResponse,
} from '@firestore-emulator/proto/dist/google/firestore/v1/firestore.js';
import {
  DocumentChange,
  DocumentDelete,
  type DocumentTransformFieldTransform,
  type Write as ProtoWrite,
  WriteResult,
} from '@firestore-emulator/proto/dist/google/firestore/v1/write.js';
import { Status } from '@firestore-emulator/proto/dist/google/rpc/status.js';
import {
  status as codes,
  Server,
  ServerCredentials,
  type ServerDuplexStream,
  type ServerUnaryCall,
  type ServerWritableStream,
  type sendUnaryData,
} from '@grpc/grpc-js';
import {
  arrayRemove,
  arrayUnion,
  deleteField,
  type FieldChange,
  increment,
  type StoredMap,
  serverTime,
  type WriteMarker,
} from '../../Documents';
import { arrange, matches } from '../../shared/queries';
import { valueAt } from '../../shared/values';
import { applyWrite } from '../../shared/writes';
import { Timestamp } from '../../Timestamp';
import { readQuery } from './protoQuery';
import { fieldPath, fromFields, fromProto, toFields, toProto, toProtoTime } from './protoValues';

interface Stored {
  readonly data: StoredMap;
  readonly changed: Timestamp;
}

interface Watch {
  /** Names of the documents that it has to show now. */
  find(): string[];
  readonly shown: Map<string, Stored>;
}

type Lines = ServerDuplexStream<ListenRequest, ListenResponse>;

class Refusal extends Error {
  constructor(
    readonly code: codes,
    readonly details: string,
  ) {
    super(details);
  }
}

/**
 * Speaks the protocol of the hosted project's documents, as far as the game uses it, and keeps them in memory. So the
 * real client is tested without a project. `things` and their `parts` are open, everything else is closed.
 */
export class StandInProject {
  private readonly documents = new Map<string, Stored>();
  private readonly lines = new Map<Lines, Map<number, Watch>>();
  private readonly server = new Server();
  private clock = Timestamp.now().seconds * 1e6;

  async start(): Promise<number> {
    this.server.addService(UnimplementedFirestoreService.definition, {
      BatchGetDocuments: this.readDocuments.bind(this),
      Commit: this.answerCommit.bind(this),
      Write: this.answerWrites.bind(this),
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

  private readDocuments(
    call: ServerWritableStream<BatchGetDocumentsRequest, BatchGetDocumentsResponse>,
  ): void {
    for (const name of call.request.documents) {
      const stored = this.documents.get(name);
      const found = stored ? { found: toDocument(name, stored) } : { missing: name };
      call.write(new BatchGetDocumentsResponse({ ...found, read_time: toProtoTime(this.now()) }));
    }
    call.end();
  }

  private answerCommit(
    call: ServerUnaryCall<CommitRequest, CommitResponse>,
    answer: sendUnaryData<CommitResponse>,
  ): void {
    try {
      answer(null, new CommitResponse(this.commit(call.request.writes)));
    } catch (error) {
      answer(error as Refusal, null);
    }
  }

  private answerWrites(call: ServerDuplexStream<WriteRequest, WriteResponse>): void {
    let isGreeted = false;
    call.on('data', (request: WriteRequest) => {
      const stream = { stream_id: 'writes', stream_token: Uint8Array.of(1) };
      if (!isGreeted) {
        isGreeted = true;
        call.write(new WriteResponse(stream));
        return;
      }
      try {
        call.write(new WriteResponse({ ...stream, ...this.commit(request.writes) }));
      } catch (error) {
        call.emit('error', error);
      }
    });
    call.on('end', () => call.end());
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
      this.show(call, watches);
      const now = toProtoTime(this.now());
      tell(call, ChangeType.CURRENT, [id], { resume_token: Uint8Array.of(1), read_time: now });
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
      names.forEach(checkOpen);
      return { shown, find: () => names.filter((name) => this.documents.has(name)) };
    }
    const { parent, structured_query: asked } = target.query;
    const collection = `${parent}/${asked.from[0]?.collection_id}`;
    checkOpen(`${collection}/*`);
    const query = readQuery([collection], asked);
    const find = () => {
      const below = [...this.documents].filter(([name]) => parentOf(name) === collection);
      const found = below.map(([name, { data }]) => ({ id: name.slice(collection.length + 1), data }));
      return arrange(
        query,
        found.filter((document) => matches(query, document)),
      ).map(({ id }) => `${collection}/${id}`);
    };
    return { shown, find };
  }

  private commit(writes: readonly ProtoWrite[]): {
    commit_time: ReturnType<typeof toProtoTime>;
    write_results: WriteResult[];
  } {
    this.clock += 1000;
    const now = this.now();
    const changed = new Map(this.documents);
    const results = writes.map((write) => {
      const name = write.has_update ? write.update.name : write.delete;
      checkOpen(name);
      checkCondition(write, changed.get(name));
      const data = write.has_update ? updated(write, changed.get(name)?.data, now) : undefined;
      if (data) changed.set(name, { data, changed: now });
      else changed.delete(name);
      const transformed = write.update_transforms.map(({ field_path: path, ...transform }) => {
        const isList = 'append_missing_elements' in transform || 'remove_all_from_array' in transform;
        return toProto((!isList && data && valueAt(data, fieldPath(path))) ?? null);
      });
      return new WriteResult({ update_time: toProtoTime(now), transform_results: transformed });
    });
    this.documents.clear();
    for (const [name, stored] of changed) this.documents.set(name, stored);
    for (const [call, watches] of this.lines) {
      this.show(call, watches);
      tell(call, ChangeType.NO_CHANGE, [], { read_time: toProtoTime(now) });
    }
    return { commit_time: toProtoTime(now), write_results: results };
  }

  /** Tells each watch of a line what is new for it. */
  private show(call: Lines, watches: ReadonlyMap<number, Watch>): void {
    for (const [id, { find, shown }] of watches) {
      const names = find();
      for (const name of names) {
        const stored = this.documents.get(name)!;
        if (shown.get(name) === stored) continue;
        shown.set(name, stored);
        const change = new DocumentChange({ document: toDocument(name, stored), target_ids: [id] });
        call.write(new ListenResponse({ document_change: change }));
      }
      for (const name of [...shown.keys()].filter((known) => !names.includes(known))) {
        shown.delete(name);
        const stored = this.documents.get(name);
        call.write(
          new ListenResponse(
            stored
              ? {
                  document_change: new DocumentChange({
                    document: toDocument(name, stored),
                    removed_target_ids: [id],
                  }),
                }
              : {
                  document_delete: new DocumentDelete({
                    document: name,
                    removed_target_ids: [id],
                    read_time: toProtoTime(this.now()),
                  }),
                },
          ),
        );
      }
    }
  }
}

const parentOf = (name: string) => name.slice(0, name.lastIndexOf('/'));

function checkOpen(name: string): void {
  if (/\/documents\/things\/[^/]+(\/parts\/[^/]+)?$/.test(name)) return;
  throw new Refusal(codes.PERMISSION_DENIED, 'Missing or insufficient permissions.');
}

function checkCondition(write: ProtoWrite, stored: Stored | undefined): void {
  if (!write.has_current_document) return;
  const { has_exists: namesExistence, exists, update_time: time } = write.current_document;
  if (namesExistence && exists && !stored) throw new Refusal(codes.NOT_FOUND, 'No document to update');
  if (namesExistence && !exists && stored) throw new Refusal(codes.ALREADY_EXISTS, 'There is one already');
  if (namesExistence || stored?.changed.equals(new Timestamp(time.seconds, time.nanos))) return;
  throw new Refusal(codes.FAILED_PRECONDITION, 'The document was changed meanwhile');
}

function updated(write: ProtoWrite, before: StoredMap | undefined, now: Timestamp): StoredMap | undefined {
  const fields = fromFields(write.update.fields);
  const named: FieldChange[] = write.has_update_mask
    ? write.update_mask.field_paths
        .map(fieldPath)
        .map((path) => [path, valueAt(fields, path) ?? deleteField()])
    : [];
  const changes = [
    ...named,
    ...write.update_transforms.map((one): FieldChange => [fieldPath(one.field_path), markerOf(one)]),
  ];
  return applyWrite(write.has_update_mask ? before : fields, { kind: 'update', path: [], changes }, now);
}

function markerOf(transform: DocumentTransformFieldTransform): WriteMarker {
  if (transform.has_set_to_server_value) return serverTime();
  if (transform.has_increment) return increment(Number(fromProto(transform.increment)));
  const isUnion = transform.has_append_missing_elements;
  const list = isUnion ? transform.append_missing_elements : transform.remove_all_from_array;
  return (isUnion ? arrayUnion : arrayRemove)(...list.values.map(fromProto));
}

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
  more: Pick<Partial<TargetChange>, 'cause' | 'resume_token' | 'read_time'> = {},
): void {
  const change = new TargetChange({ target_change_type: type, target_ids: targets, ...more });
  call.write(new ListenResponse({ target_change: change }));
}
