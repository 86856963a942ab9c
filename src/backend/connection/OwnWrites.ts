import { nowMillis } from '../clock';
import type { StoredMap } from '../Documents';
import { joined } from '../shared/documents';
import { applyWrite, type Write } from '../shared/writes';
import { Timestamp } from '../Timestamp';

/** The writes of one request. */
interface OwnRequest {
  readonly answer: Promise<unknown>;
  /** By path. Documents that have arrived since the writes were stored are removed. */
  readonly documents: Map<string, Write[]>;
  isStored: boolean;
}

/**
 * The player's writes that the known documents still lack. Applied on top of these, they show at once, online or
 * offline.
 */
export class OwnWrites {
  /** In order. */
  private readonly requests = new Map<readonly Write[], OwnRequest>();

  /** `touch` is called with the path of each document that looks different now. */
  constructor(private readonly touch: (path: string) => void) {}

  add(writes: readonly Write[], answer: Promise<unknown>): void {
    const documents = new Map<string, Write[]>();
    for (const write of writes) {
      const path = joined(write.path);
      documents.set(path, [...(documents.get(path) ?? []), write]);
    }
    this.requests.set(writes, { answer, documents, isStored: false });
    for (const path of documents.keys()) this.touch(path);
  }

  /** Called when the writes are answered. Stored ones are still needed until their documents arrive. */
  settle(writes: readonly Write[], isStored: boolean): void {
    const request = this.requests.get(writes);
    if (request && isStored) request.isStored = true;
    else this.remove(writes);
  }

  /** The server has sent this document, which includes all that is stored. */
  arrived(path: string): void {
    for (const { isStored, documents } of this.requests.values()) if (isStored) documents.delete(path);
  }

  /** The server has sent all documents. */
  allArrived(): void {
    for (const [writes, { isStored }] of this.requests) if (isStored) this.remove(writes);
  }

  /** Returns the document with these writes on top; undefined if nothing is known about it. */
  applyTo(path: string, known: { readonly data?: StoredMap } | undefined): { data?: StoredMap } | undefined {
    let shown = known;
    // They will be stored later than everything else, one after the other.
    let time = nowMillis();
    for (const { documents } of this.requests.values()) {
      time += 1;
      for (const write of documents.get(path) ?? []) {
        if (write.kind === 'update' && !shown?.data) continue;
        shown = { data: applyWrite(shown?.data, write, Timestamp.fromMillis(time)) };
      }
    }
    return shown;
  }

  /** Paths of all documents with such writes. */
  get paths(): string[] {
    return [...this.requests.values()].flatMap(({ documents }) => [...documents.keys()]);
  }

  /** Resolves when all these writes to the document have been answered; undefined if there are none. */
  whenAnswered(path: string): Promise<void> | undefined {
    const own = [...this.requests.values()].filter(({ documents }) => documents.has(path));
    return own.length > 0 ? Promise.allSettled(own.map(({ answer }) => answer)).then(() => {}) : undefined;
  }

  private remove(writes: readonly Write[]): void {
    const request = this.requests.get(writes);
    this.requests.delete(writes);
    for (const path of request?.documents.keys() ?? []) this.touch(path);
  }
}
