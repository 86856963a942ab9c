import { doc, type Firestore, onSnapshot, type Unsubscribe } from 'firebase/firestore';
import { delayMilliseconds } from '../../state/waits';
import type { BackendError } from '../BackendError';
import type { DocumentPath } from '../Documents';
import { joined } from '../shared/documents';
import { type HostedResponse, messageLimit, receiptPath } from '../shared/protocol';
import { fromText } from '../shared/values';
import type { HostedSocketOptions } from './HostedSocket';
import { refusalText, signedOut, translateError } from './hostedError';
import type { ServerMessageBatch } from './ServerMessageBatch';

/** What the project's functions have to do, on its way to them or waiting for that. */
interface PendingRequest {
  readonly text: string;
  readonly playerId: string;
  readonly writes: ReadonlySet<string>;
  readonly answered: Promise<void>;
  readonly done: () => void;
}

/** Hands requests to the functions, which carry them out in order; the answers are texts. */
export type SendRequests = (requests: readonly string[], isAgain: boolean) => Promise<readonly string[]>;

/** How long an answer waits at most until the watches have seen what came of it. */
const receiptTimeout = 2000;
const maxAtOnce = 50;
/** The line tries again every two seconds: after a minute a phone that is not let in is told. */
const maxRefusals = 30;
const later = { code: 'unavailable', message: 'The project has not come to it' } as const;

/** Takes what is to be written or called to the project's functions, one message after the other. */
export class HostedRequests {
  private readonly requests = new Map<string, PendingRequest>();
  private readonly receipts = new Map<string, Unsubscribe>();
  private waiting: string[] = [];
  private isSending = false;
  /** Something in the last message has not been carried out: it comes again, as the first one. */
  private hasFailed = false;
  /** How often, with nothing carried out in between, the project has taken this phone for a stranger's. */
  private refusals = 0;
  private isClosed = false;

  constructor(
    private readonly store: Firestore,
    private readonly playerId: () => string,
    private readonly send: SendRequests,
    private readonly batch: ServerMessageBatch,
    private readonly isLeftOver: HostedSocketOptions['isLeftOver'],
  ) {}

  add(id: string, text: string, writes: ReadonlyArray<{ readonly path: DocumentPath }> = []): void {
    // The line repeats what was not answered.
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

  /** Asks what became of a request, and has it struck off unless it has been carried out. */
  strike(id: string, text: string): void {
    const request = this.requests.get(id);
    if (!request) {
      this.add(id, text);
      return;
    }
    this.requests.set(id, { ...request, text });
    // One that is on its way is overtaken: the project decides which of the two comes first.
    if (!this.waiting.includes(id)) void this.carry([id]).then((answers) => this.hear(id, answers.get(id)!));
  }

  /** Settles when what is to be written there has been answered; undefined when there is nothing. */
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
      const answers = await this.carry(ids);
      for (const [id, answer] of answers) this.hear(id, answer);
      this.hasFailed = [...answers.values()].some(({ error }) => error?.code === 'unavailable');
      if (!this.hasFailed) continue;
      // What comes behind may rely on it, and is sent again with it. So is what comes before the line has heard of it.
      await delayMilliseconds(1);
      for (const id of this.waiting.splice(0)) this.hear(id, { id, error: later });
    }
    this.isSending = false;
  }

  /** As many as go into one message. */
  private nextOnes(): string[] {
    let size = 0;
    const end = this.waiting.findIndex((id, at) => {
      size += this.requests.get(id)?.text.length ?? 0;
      return at > 0 && (size > messageLimit || at >= maxAtOnce);
    });
    return this.waiting.splice(0, end < 0 ? this.waiting.length : end);
  }

  /** What was not answered is to be sent again. */
  private async carry(ids: readonly string[]): Promise<Map<string, HostedResponse>> {
    const player = this.playerId();
    // Nothing is done in the name of somebody else.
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
      // What the functions refuse is among the answers. This is about the way there, and nothing is lost by it.
      console.warn('The project’s functions cannot be reached', error);
      // Such a phone can't prove who it is, or that it runs the game. That may pass, but nobody waits for ever.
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
    // The receipt may have been faster.
    if (!this.requests.has(id)) return;
    if (answer.isStored) {
      this.awaitReceipt(id);
      setTimeout(() => this.settle(id, answer), receiptTimeout);
    } else this.settle(id, answer);
  }

  /** The project shows it in the same moment as all that the request has changed. */
  private awaitReceipt(id: string): void {
    const { playerId } = this.requests.get(id)!;
    if (this.receipts.has(id) || this.isClosed || !playerId) return;
    const stop = onSnapshot(
      doc(this.store, joined(receiptPath(playerId, id))),
      (now) => {
        const answer: unknown = now.data()?.answer;
        if (typeof answer === 'string') this.settle(id, { id, result: fromText(answer) });
      },
      // Then the answer itself has to do.
      () => {},
    );
    this.receipts.set(id, stop);
  }

  private settle(id: string, answer: HostedResponse): void {
    const request = this.requests.get(id);
    if (!request) return;
    this.receipts.get(id)?.();
    this.receipts.delete(id);
    this.requests.delete(id);
    request.done();
    this.batch.addAnswer(answer);
  }
}
