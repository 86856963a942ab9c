import { BackendError } from '../BackendError';
import { phoneMillis } from '../clock';
import { messageLimit, randomId, type ServerMessage } from '../shared/protocol';
import { toText } from '../shared/values';
import { isTooOld, type Outbox, type UnsentWrite } from './Outbox';

export interface RequestOptions {
  /**
   * Milliseconds after which a read fails with `unavailable`, and a saved request is aborted as by the signal. It takes
   * longer if long messages hold up the response. Without it the request waits for the connection.
   */
  readonly timeout?: number;
  /**
   * Called before the promise settles, and before the document changes of the same response are applied. `isDone` is
   * false if the request has failed.
   */
  readonly settled?: (isDone: boolean) => void;
  /** Saves the request for this player until it is answered, so that it survives closing the game. */
  readonly persistFor?: string;
  /**
   * Aborts the request. It fails at once only if it was never sent. Otherwise the backend is told not to process it
   * any more and asked whether it already has, and the promise waits for that response.
   */
  readonly signal?: AbortSignal;
}

interface Pending extends Pick<RequestOptions, 'settled' | 'persistFor' | 'signal'> {
  readonly id: string;
  text: string;
  /** When it was made. */
  readonly at: number;
  readonly resolve: (result: unknown) => void;
  readonly reject: (error: BackendError) => void;
  timer?: ReturnType<typeof setTimeout>;
  /** When the request was first sent; undefined if it never was, so that the backend can't have received it. */
  firstSentAt?: number;
  sentAt?: number;
  /** The response, once it has arrived on the present connection. */
  response?: ServerMessage;
}

/** Milliseconds after which requests are sent again that the backend couldn't process. */
const postponement = 2000;
/** Characters per millisecond on the slowest connection that is still supported. */
const minCharsPerMillisecond = 10;

/**
 * The requests whose responses haven't taken effect yet, in order. They are sent again on every new connection; the
 * server recognises those that it has processed already.
 */
export class PendingRequests {
  private readonly pending = new Map<string, Pending>();
  /** Runs while the backend is unavailable and nothing is sent. */
  private pause: ReturnType<typeof setTimeout> | undefined;
  private readonly unshown: Array<() => void> = [];
  private count = 0;
  private readonly run = randomId(16);

  constructor(
    private readonly line: {
      readonly isOpen: boolean;
      isBusy(waited: number): boolean;
      send(text: string): void;
    },
    private readonly outbox: Outbox,
  ) {}

  get size(): number {
    return this.pending.size;
  }

  has(id: string): boolean {
    return this.pending.has(id);
  }

  /** Milliseconds that the slowest connection takes to send all requests. */
  get sendTime(): number {
    const length = [...this.pending.values()].reduce((sum, { text }) => sum + text.length, 0);
    return length / minCharsPerMillisecond;
  }

  /** Returns true if a request that was sent before that time has no response yet. */
  isWaitingSince(time: number): boolean {
    return [...this.pending.values()].some(({ sentAt = time, response }) => sentAt < time && !response);
  }

  /** Returns a globally unique id, by which the server recognises requests that are sent again. */
  newId(): string {
    this.count += 1;
    return `${this.run}-${this.count}`;
  }

  /** Throws at once if the request can never be sent. */
  add(op: string, args: Readonly<Record<string, unknown>>, options: RequestOptions): Promise<unknown> {
    if (options.signal?.aborted) throw new BackendError('unavailable', 'The request was taken back');
    const id = this.newId();
    const text = toText({ ...args, id, op });
    // A character takes up to three bytes in UTF-8.
    if (text.length > messageLimit / 3)
      throw new BackendError('invalid-argument', 'The request is too large');
    const at = this.outbox.now();
    // A request that can be aborted is saved only when it is sent. Until then, no other tab may find it and send it.
    const canBeAborted = options.signal || options.timeout !== undefined;
    if (options.persistFor && !canBeAborted && !this.isReady)
      this.outbox.keep({ id, playerId: options.persistFor, at, text, isNew: true });
    return this.enqueue({ id, text, at }, options);
  }

  /** Adds a request again that an earlier run of the game has left unanswered. */
  resume({ playerId, isNew, sentAt, ...write }: UnsentWrite, options: RequestOptions): Promise<unknown> {
    const firstSentAt = isNew ? undefined : (sentAt ?? write.at);
    return this.enqueue({ ...write, firstSentAt }, { ...options, persistFor: playerId });
  }

  /** Sends all requests on a new connection. Responses that haven't taken effect were lost with the old one. */
  sendAgain(): void {
    for (const pending of this.pending.values()) pending.response = undefined;
    this.sendUnanswered();
  }

  /** Notes that a response has arrived. It takes effect with `finish`. */
  hear(message: ServerMessage): void {
    const pending = this.pending.get(message.id ?? '');
    if (!pending) return;
    // The backend can't store anything now, e.g. because of a full disk.
    if (message.error?.code === 'unavailable')
      this.pause ??= setTimeout(() => this.sendUnanswered(), postponement);
    // The player has signed out in another tab. The write waits until they are back.
    else if (message.error?.code === 'unauthenticated' && pending.persistFor)
      this.giveUp(pending, 'Nobody is signed in');
    else pending.response ??= message;
  }

  /**
   * Ends the request that this message responds to, if any. Returns what settles its promise, for which it is time as
   * soon as the subscribers know the changes that came with the response.
   */
  finish(message: ServerMessage): () => void {
    const pending = this.pending.get(message.id ?? '');
    if (pending?.response !== message) return () => {};
    const { result, error } = message;
    this.outbox.drop(pending.id);
    this.remove(pending, !error);
    return () =>
      error
        ? pending.reject(new BackendError(error.code, error.message, error.details))
        : pending.resolve(result);
  }

  /** Reports the writes that ended before their changes could be shown. */
  settleShown(): void {
    for (const settle of this.unshown.splice(0)) settle();
  }

  /** Gives up all requests. Saved ones can still be resumed. */
  giveUpAll(reason: string): void {
    this.endPause();
    this.settleShown();
    for (const pending of [...this.pending.values()]) this.giveUp(pending, reason);
  }

  private enqueue(
    request: Pick<Pending, 'id' | 'text' | 'at' | 'firstSentAt'>,
    { timeout, ...options }: RequestOptions,
  ): Promise<unknown> {
    return new Promise((resolve, reject) => {
      const pending: Pending = { ...request, ...options, resolve, reject };
      this.pending.set(pending.id, pending);
      if (timeout !== undefined) this.limit(pending, timeout);
      options.signal?.addEventListener('abort', () => this.takeBack(pending), { once: true });
      if (this.isReady) this.send(pending);
    });
  }

  private limit(pending: Pending, timeout: number, waited = timeout): void {
    pending.timer = setTimeout(() => {
      if (!pending.response && this.line.isBusy(waited)) this.limit(pending, timeout, waited + timeout);
      else this.expire(pending);
    }, timeout);
  }

  private get isReady(): boolean {
    return this.line.isOpen && !this.pause;
  }

  private sendUnanswered(): void {
    this.endPause();
    for (const pending of this.pending.values()) if (!pending.response) this.send(pending);
  }

  private endPause(): void {
    clearTimeout(this.pause);
    this.pause = undefined;
  }

  private send(pending: Pending): void {
    if (!this.line.isOpen) return;
    const { persistFor, firstSentAt } = pending;
    pending.sentAt = phoneMillis();
    if (firstSentAt === undefined) {
      pending.firstSentAt = pending.sentAt;
      this.keep(pending);
    } else if (persistFor && isTooOld(firstSentAt)) this.strike(pending);
    this.line.send(pending.text);
  }

  private takeBack(pending: Pending): void {
    if (!this.pending.has(pending.id)) return;
    if (pending.firstSentAt === undefined) {
      this.giveUp(pending, 'The request was taken back');
      return;
    }
    this.strike(pending);
    if (!this.pause) this.send(pending);
  }

  /**
   * Replaces the request with the question whether it was processed. Either message may be answered first; both get
   * the same response.
   */
  private strike(pending: Pending): void {
    pending.text = toText({ id: pending.id, op: 'strike' });
    this.keep(pending);
  }

  private keep({ id, persistFor, at, text, firstSentAt }: Pending): void {
    if (persistFor) this.outbox.keep({ id, playerId: persistFor, at, text, sentAt: firstSentAt });
  }

  /**
   * The time is up. If the response only waits for other updates, it counts now, with all others that have arrived:
   * after a sign-in, requests of the previous player must not be sent again. A write is still reported only once its
   * changes can be shown.
   */
  private expire(pending: Pending): void {
    if (!pending.response) {
      if (pending.persistFor) this.takeBack(pending);
      else this.giveUp(pending, 'The backend does not answer');
      return;
    }
    for (const { response, persistFor } of [...this.pending.values()]) {
      if (!response) continue;
      const settle = this.finish(response);
      if (persistFor) this.unshown.push(settle);
      else settle();
    }
  }

  private giveUp(pending: Pending, reason: string): void {
    this.remove(pending, false);
    pending.reject(new BackendError('unavailable', reason));
  }

  private remove(pending: Pending, isDone: boolean): void {
    this.pending.delete(pending.id);
    clearTimeout(pending.timer);
    pending.settled?.(isDone);
  }
}
