import { doc, type Firestore, onSnapshot, type Unsubscribe } from 'firebase/firestore';
import { delayMilliseconds } from '../../state/waits';
import type { BackendError } from '../BackendError';
import type { DocumentPath } from '../Documents';
import { joined } from '../shared/documents';
import { type HostedResponse, receiptPath } from '../shared/protocol';
import { fromText } from '../shared/values';
import { refusalText, signedOut, translateError } from './hostedError';
import type { ServerMessageBatch } from './ServerMessageBatch';

/** A request to the project's functions that is waiting or has been sent. */
interface PendingRequest {
  readonly text: string;
  readonly playerId: string;
  readonly writes: ReadonlySet<string>;
  readonly answered: Promise<void>;
  readonly done: () => void;
}

/** Sends requests to the functions, which process them in order, and returns the responses as texts. */
export type SendRequests = (requests: readonly string[], isAgain: boolean) => Promise<readonly string[]>;

/** Milliseconds that a response waits until the watches have received the changes that the request has made. */
const receiptTimeout = 2000;
/** Milliseconds after which a response counts as lost if the receipts have already answered all of its requests. */
const lossTimeout = 3000;
const maxAtOnce = 50;
/**
 * Characters in one batch, unless a single request is longer. The slowest phones send it in half of the minute that the
 * project waits for it. After a day of drawing without a connection, all at once would never arrive.
 */
const longBatch = 500_000;
/** Requests are retried every two seconds, so a phone that isn't accepted gets the error after a minute. */
const maxRefusals = 30;
const later = { code: 'unavailable', message: 'The project has not processed this request yet' } as const;

/** Sends writes and function calls to the project's functions, one batch after the other. */
export class HostedRequests {
  private readonly requests = new Map<string, PendingRequest>();
  private readonly receipts = new Map<string, Unsubscribe>();
  private waiting: string[] = [];
  private isSending = false;
  /** A request of the last batch failed. It will be first in the next batch. */
  private hasFailed = false;
  /** Number of `unauthenticated` errors in a row. */
  private refusals = 0;
  private isClosed = false;

  constructor(
    private readonly store: Firestore,
    private readonly playerId: () => string,
    private readonly send: SendRequests,
    private readonly batch: ServerMessageBatch,
    /** True for requests of an earlier run of the game, whose callers are gone. */
    private readonly isLeftOver: (id: string) => boolean,
    /** Settles when all watches that show these documents have a result; undefined if they have one already. */
    private readonly whenOpen: (documents: ReadonlySet<string>) => Promise<unknown> | undefined,
  ) {}

  add(id: string, text: string, writes: ReadonlyArray<{ readonly path: DocumentPath }> = []): void {
    // `ServerConnection` sends unanswered requests again.
    if (this.requests.has(id)) return;
    let done = () => {};
    const answered = new Promise<void>((resolve) => {
      done = resolve;
    });
    const paths = new Set(writes.map(({ path }) => joined(path)));
    this.requests.set(id, { text, playerId: this.playerId(), writes: paths, answered, done });
    this.waiting.push(id);
    if (writes.length > 0) this.awaitReceipt(id);
    void this.sendWaiting();
  }

  /** Cancels a request, unless it has been processed, and asks for its outcome. */
  strike(id: string, text: string): void {
    const request = this.requests.get(id);
    if (!request) {
      this.add(id, text);
      return;
    }
    this.requests.set(id, { ...request, text });
    // If the request has been sent already, the cancellation is sent beside it, and the project decides which comes
    // first.
    if (!this.waiting.includes(id)) void this.carry([id]).then((answers) => this.hear(id, answers.get(id)!));
  }

  /** Settles when all pending writes to matching paths have been answered; undefined if there are none. */
  written(concerns: (path: string) => boolean): Promise<unknown> | undefined {
    const earlier = [...this.requests.values()].filter(({ writes }) => [...writes].some(concerns));
    return earlier.length > 0 ? Promise.all(earlier.map(({ answered }) => answered)) : undefined;
  }

  close(): void {
    this.isClosed = true;
    for (const stop of this.receipts.values()) stop();
    this.receipts.clear();
  }

  private async sendWaiting(): Promise<void> {
    if (this.isSending) return;
    this.isSending = true;
    while (this.waiting.length > 0 && !this.isClosed) {
      const ids = this.nextOnes();
      const answers = await Promise.race([this.carry(ids), this.missResponse(ids)]);
      for (const [id, answer] of answers) this.hear(id, answer);
      this.hasFailed = [...answers.values()].some(({ error }) => error?.code === 'unavailable');
      if (!this.hasFailed) continue;
      // Later requests may depend on the failed one, so they fail, too, and are sent again after it. The pause
      // includes those that are added before the connection has received the error.
      await delayMilliseconds(1);
      for (const id of this.waiting.splice(0)) this.hear(id, { id, error: later });
    }
    this.isSending = false;
  }

  /** Resolves once nothing depends on the response any more, so that later requests don't wait for a lost one. */
  private async missResponse(ids: readonly string[]): Promise<Map<string, HostedResponse>> {
    await Promise.all(ids.map((id) => this.requests.get(id)?.answered));
    await delayMilliseconds(lossTimeout);
    return new Map();
  }

  /** Takes as many waiting requests as fit into one batch. */
  private nextOnes(): string[] {
    let size = 0;
    const end = this.waiting.findIndex((id, at) => {
      size += this.requests.get(id)?.text.length ?? 0;
      return at > 0 && (size > longBatch || at >= maxAtOnce);
    });
    return this.waiting.splice(0, end < 0 ? this.waiting.length : end);
  }

  /** Sends a batch. Requests without a response get the error `unavailable`, after which they are sent again. */
  private async carry(ids: readonly string[]): Promise<Map<string, HostedResponse>> {
    const player = this.playerId();
    // Requests of another player must not be sent in this one's name.
    const own = ids.filter((id) => player && this.requests.get(id)?.playerId === player);
    const answers = new Map<string, HostedResponse>(
      ids.map((id) => [id, { id, error: own.includes(id) ? later : refusalText(signedOut(), player) }]),
    );
    if (own.length === 0) return answers;
    try {
      const texts = own.map((id) => this.requests.get(id)!.text);
      for (const text of await this.send(texts, this.hasFailed)) {
        const answer = fromText(text) as HostedResponse;
        if (answer.id) answers.set(answer.id, answer);
      }
      this.refusals = 0;
    } catch (error) {
      // The whole batch has failed. Requests that are refused don't get here, since they are in the response.
      console.warn("The project's functions cannot be reached", error);
      // `unauthenticated`: the phone can't prove who the player is, or that this is the game. That may be temporary,
      // so the error is passed on only after several times.
      if ((translateError(error) as Partial<BackendError>).code !== 'unauthenticated') return answers;
      this.refusals += 1;
      if (this.refusals < maxRefusals) return answers;
      for (const id of own) {
        if (!this.isLeftOver(id)) answers.set(id, { id, error: refusalText(error, player) });
      }
    }
    return answers;
  }

  private hear(id: string, answer: HostedResponse): void {
    // The receipt may have arrived before the response.
    if (!this.requests.has(id)) return;
    if (answer.isStored) {
      this.awaitReceipt(id);
      setTimeout(() => this.settle(id, answer), receiptTimeout);
    } else this.settle(id, answer);
  }

  /**
   * Waits for the request's receipt, a document that arrives together with all other changes of the request. Updates are
   * held until its watch is open: a write that arrives without its receipt would count twice for a moment.
   */
  private awaitReceipt(id: string): void {
    const { playerId, writes } = this.requests.get(id)!;
    if (this.receipts.has(id) || this.isClosed || !playerId) return;
    const release = this.batch.hold();
    const stop = onSnapshot(
      doc(this.store, joined(receiptPath(playerId, id))),
      (now) => {
        const answer: unknown = now.data()?.answer;
        if (typeof answer === 'string') {
          const settle = () => this.settle(id, { id, result: fromText(answer) });
          // New watches may get their first result later, also after an outage. Until then the write would disappear.
          const opening = this.whenOpen(writes);
          if (opening) void opening.then(settle).then(this.batch.hold());
          else settle();
        }
        release();
      },
      // If the receipt can't be read, the response has to be enough.
      release,
    );
    this.receipts.set(id, () => {
      stop();
      release();
    });
  }

  private settle(id: string, answer: HostedResponse): void {
    const request = this.requests.get(id);
    const stop = this.receipts.get(id);
    if (!request && !stop) return;
    // Only the response may be lost. Then the receipt still comes, often before the request is sent again.
    if (answer.error?.code !== 'unavailable') {
      stop?.();
      this.receipts.delete(id);
    }
    this.requests.delete(id);
    request?.done();
    this.batch.addAnswer(answer);
  }
}
