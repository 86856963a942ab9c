import { BehaviorSubject } from 'rxjs';
import { BackendError } from '../BackendError';
import { phoneMillis } from '../clock';
import {
  type Changes,
  messageLimit,
  randomId,
  type ServerClock,
  type ServerMessage,
} from '../shared/protocol';
import { fromText, toText } from '../shared/values';
import { isTooOld, type Outbox, type UnsentWrite } from './Outbox';

/** The part of a WebSocket that is used here. Implemented by browsers, by the `ws` package and by `HostedSocket`. */
export interface Socket {
  onopen: (() => void) | null;
  onmessage: ((event: { data: unknown }) => void) | null;
  onclose: (() => void) | null;
  onerror: ((event: never) => void) | null;
  send(text: string): void;
  close(): void;
}

interface Pending extends Pick<RequestOptions, 'settled' | 'persistFor' | 'signal'> {
  readonly id: string;
  text: string;
  readonly resolve: (result: unknown) => void;
  readonly reject: (error: BackendError) => void;
  timer?: ReturnType<typeof setTimeout>;
  /** When the request was first sent; undefined if it never was, so that the backend can't have received it. */
  firstSentAt?: number;
  sentAt?: number;
}

/** Messages of a hosted project come from within the game, so they aren't converted to text. */
const readMessage = (data: unknown) => (typeof data === 'string' ? fromText(data) : data) as ServerMessage;

export interface RequestOptions {
  /**
   * Milliseconds after which the request fails with `unavailable`. Only for reads; without it the request waits for
   * the connection.
   */
  readonly timeout?: number;
  /**
   * Called before the promise settles, together with the document changes of the same response. `isDone` is false if
   * the request has failed.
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

export interface ConnectionEvents {
  /** Returns the first message of each connection, which says who is signed in. */
  greeting(): Readonly<Record<string, unknown>>;
  greeted(answer: ServerMessage): void;
  /** Called with the backend's current time, which is accurate to `uncertainty` milliseconds. */
  clockTold?(time: number, uncertainty: number): void;
  /** Reconnected: subscribe to everything again. */
  reopened(): void;
  changed(changes: Changes): void;
  /** All changes of a message have been applied: notify the listeners. */
  flush(): void;
  /** Called with every message, for those parts that aren't responses or document changes. */
  message(message: ServerMessage): void;
}

/**
 * Longest pause between two attempts to connect, in milliseconds. Shorter than any request timeout, so that requests
 * survive a short outage.
 */
const maxRetryDelay = 2000;
/**
 * Milliseconds without a message after which the connection is tested with a ping; the shorter time applies while a
 * response is pending.
 */
const idlePingDelay = 15_000;
const pendingPingDelay = 3000;
/**
 * Milliseconds after which an unanswered ping means that the connection is dead. Large pending requests extend it,
 * since they are sent first.
 */
const pingTimeout = 5000;
/** Reconnects when one request stays unanswered for this many milliseconds, even if others are answered. */
const responseTimeout = 20_000;
/** Characters per millisecond on the slowest connection that is still supported. */
const minCharsPerMillisecond = 10;

/**
 * The connection to the server. It reconnects by itself and then sends all unanswered requests again, in order; the
 * server recognises those that it has processed already. Listeners are notified only after all updates have arrived,
 * so that no screen shows a half-updated state.
 */
export class ServerConnection {
  readonly connected = new BehaviorSubject(false);
  private socket: Socket | undefined;
  private isOpen = false;
  private greetingId = '';
  /** The last message that the backend answers with its time. */
  private clockQuestion = { id: '', askedAt: 0, askedAtDate: 0 };
  /**
   * Id of the last message sent after reconnecting. Its response means that all updates have arrived; then this is
   * empty.
   */
  private lastId = '';
  /** True once all updates have arrived for the first time. */
  private wasCurrent = false;
  /** Id of the last message sent by `tell`, until it is answered. */
  private lastToldId = '';
  private readonly pending = new Map<string, Pending>();
  /** Changes that wait for the other updates after a reconnect, so that nothing shows a part of them. */
  private readonly arrived: Changes[] = [];
  /** Settles the promises of answered requests, once the listeners know the changes that came with the responses. */
  private answered: Array<() => void> = [];
  private isClosed = false;
  private failures = 0;
  private retry: ReturnType<typeof setTimeout> | undefined;
  /** Runs while the backend is unavailable and nothing is sent. */
  private pause: ReturnType<typeof setTimeout> | undefined;
  private watchdog: ReturnType<typeof setTimeout> | undefined;
  /**
   * Factor on the timeouts. Grows each time the connection seemed dead, since a large response may just have been
   * slow and has to arrive at some point.
   */
  private timeoutFactor = 1;
  private count = 0;
  private readonly run = randomId(16);

  constructor(
    private readonly openSocket: () => Socket,
    private readonly events: ConnectionEvents,
    private readonly outbox: Outbox,
  ) {
    globalThis.addEventListener?.('online', this.checkConnection);
    globalThis.addEventListener?.('visibilitychange', this.checkConnection);
  }

  open(): void {
    clearTimeout(this.retry);
    if (this.isClosed || this.socket) return;
    const socket = this.openSocket();
    this.socket = socket;
    this.watch(socket);
    socket.onopen = () => this.greet();
    socket.onmessage = ({ data }) => {
      if (this.socket === socket) this.receive(readMessage(data));
    };
    socket.onerror = () => {};
    socket.onclose = () => this.drop(socket);
  }

  /** Throws at once if the request can never be sent. */
  request(
    op: string,
    args: Readonly<Record<string, unknown>>,
    options: RequestOptions = {},
  ): Promise<unknown> {
    if (this.isClosed) throw new BackendError('unavailable', 'The backend is closed');
    if (options.signal?.aborted) throw new BackendError('unavailable', 'The request was taken back');
    const id = this.newId();
    const text = toText({ ...args, id, op });
    // A character takes up to three bytes in UTF-8.
    if (text.length > messageLimit / 3)
      throw new BackendError('invalid-argument', 'The request is too large');
    // A request that can be aborted is saved only when it is sent. Until then, no other tab may find it and send it.
    if (options.persistFor && !options.signal) this.outbox.keep(id, options.persistFor, text);
    return this.enqueue(id, text, options);
  }

  /** Sends a request again that an earlier run of the game has left unanswered. */
  resume({ id, text, playerId, at }: UnsentWrite, options: RequestOptions): Promise<unknown> {
    return this.enqueue(id, text, { ...options, persistFor: playerId }, at);
  }

  /**
   * Sends a message without waiting for a response, for messages that lose their meaning when the connection is cut.
   */
  tell(op: string, args: Readonly<Record<string, unknown>> = {}): void {
    this.lastToldId = this.newId();
    this.send(toText({ ...args, id: this.lastToldId, op }));
  }

  /** True if all updates have arrived, also those for watches that were just opened. */
  get isCurrent(): boolean {
    return this.isOpen && this.lastId === '' && this.lastToldId === '';
  }

  close(): void {
    if (this.isClosed) return;
    this.isClosed = true;
    globalThis.removeEventListener?.('online', this.checkConnection);
    globalThis.removeEventListener?.('visibilitychange', this.checkConnection);
    clearTimeout(this.retry);
    clearTimeout(this.watchdog);
    this.endPause();
    const { socket } = this;
    this.socket = undefined;
    this.isOpen = false;
    socket?.close();
    this.giveUpAll('The backend is closed');
    this.connected.next(false);
    this.connected.complete();
  }

  /** Gives up all pending requests. Saved ones can still be resumed. */
  giveUpAll(reason: string): void {
    for (const pending of [...this.pending.values()]) this.giveUp(pending, reason);
  }

  private enqueue(
    id: string,
    text: string,
    { timeout, ...options }: RequestOptions,
    firstSentAt?: number,
  ): Promise<unknown> {
    return new Promise((resolve, reject) => {
      const pending: Pending = { id, text, ...options, firstSentAt, resolve, reject };
      this.pending.set(id, pending);
      if (timeout !== undefined) {
        pending.timer = setTimeout(() => this.giveUp(pending, 'The backend does not answer'), timeout);
      }
      options.signal?.addEventListener('abort', () => this.takeBack(pending), { once: true });
      if (!this.pause) this.ask(pending);
      if (this.isOpen && this.socket && this.pending.size === 1) this.watch(this.socket);
    });
  }

  /** Returns a globally unique id, by which the server recognises requests that are sent again. */
  private newId(): string {
    this.count += 1;
    return `${this.run}-${this.count}`;
  }

  private greet(): void {
    this.isOpen = true;
    this.greetingId = this.askTime('hello', this.events.greeting());
    this.lastId = this.newId();
    this.lastToldId = '';
    for (const pending of this.pending.values()) this.ask(pending);
    this.events.reopened();
    this.send(toText({ id: this.lastId, op: 'ping' }));
    if (this.socket) this.watch(this.socket);
  }

  private receive(message: ServerMessage): void {
    if (this.socket) this.watch(this.socket);
    if (message.id === this.clockQuestion.id) this.learnTime(message);
    if (message.id === this.greetingId) this.events.greeted(message);
    if (message.id === this.lastToldId) this.lastToldId = '';
    const pending = message.id === undefined ? undefined : this.pending.get(message.id);
    if (pending && message.error?.code === 'unavailable') this.hold();
    else if (pending) {
      const { error } = message;
      this.outbox.drop(pending.id);
      this.finish(pending, !error);
      this.answered.push(() =>
        error
          ? pending.reject(new BackendError(error.code, error.message, error.details))
          : pending.resolve(message.result),
      );
    }
    if (message.changes) this.arrived.push(message.changes);
    const hasCaughtUp = message.id === this.lastId;
    if (hasCaughtUp) {
      this.lastId = '';
      this.wasCurrent = true;
      this.failures = 0;
      if (!this.isResponsePending) this.timeoutFactor = 1;
    }
    if (!message.isPart) this.flush();
    this.events.message(message);
    if (hasCaughtUp) this.connected.next(true);
  }

  /**
   * The backend is unavailable, e.g. because of a full disk: sends all unanswered requests again after a pause, in
   * order.
   */
  private hold(): void {
    this.pause ??= setTimeout(() => {
      this.pause = undefined;
      for (const pending of this.pending.values()) this.ask(pending);
    }, maxRetryDelay);
  }

  private endPause(): void {
    clearTimeout(this.pause);
    this.pause = undefined;
  }

  /** Applies all changes and notifies the listeners, unless updates are still arriving after a reconnect. */
  flush(): void {
    if (this.lastId) return;
    for (const changes of this.arrived.splice(0)) this.events.changed(changes);
    this.events.flush();
    for (const settle of this.answered.splice(0)) settle();
  }

  private finish(pending: Pending, isDone = false): void {
    this.pending.delete(pending.id);
    if (!this.isResponsePending) this.timeoutFactor = 1;
    clearTimeout(pending.timer);
    pending.settled?.(isDone);
  }

  /** Fails the request at once, even if updates are still arriving after a reconnect. */
  private giveUp(pending: Pending, reason: string): void {
    this.finish(pending);
    this.flush();
    pending.reject(new BackendError('unavailable', reason));
  }

  private takeBack(pending: Pending): void {
    if (!this.pending.has(pending.id)) return;
    if (pending.firstSentAt === undefined) {
      this.giveUp(pending, 'The request was taken back');
      return;
    }
    this.strike(pending);
    if (!this.pause) this.ask(pending);
  }

  /**
   * Replaces the request with the question whether it was processed. Either message may be answered first; both get
   * the same response.
   */
  private strike(pending: Pending): void {
    const { id, persistFor, firstSentAt } = pending;
    pending.text = toText({ id, op: 'strike' });
    if (persistFor) this.outbox.keep(id, persistFor, pending.text, firstSentAt);
  }

  private drop(socket: Socket): void {
    if (this.socket !== socket) return;
    this.socket = undefined;
    this.isOpen = false;
    // A part of the updates would show new documents beside old ones. The next connection brings all of them. At first
    // there are no old ones, and a slow connection needn't load the same again.
    if (this.lastId && this.wasCurrent) this.arrived.length = 0;
    this.lastId = '';
    this.endPause();
    clearTimeout(this.watchdog);
    const wait = Math.min(100 * 2 ** this.failures, maxRetryDelay);
    this.failures += 1;
    this.retry = setTimeout(() => this.open(), wait * (0.75 + Math.random() / 2));
    this.flush();
    if (this.connected.value) this.connected.next(false);
  }

  private ask(pending: Pending): void {
    if (!this.isOpen) return;
    const { id, text, persistFor, signal, firstSentAt } = pending;
    pending.sentAt = phoneMillis();
    if (firstSentAt === undefined) {
      pending.firstSentAt = pending.sentAt;
      if (persistFor && signal) this.outbox.keep(id, persistFor, text);
    } else if (persistFor && isTooOld(firstSentAt)) this.strike(pending);
    this.send(pending.text);
  }

  private send(text: string): void {
    if (this.isOpen) this.socket?.send(text);
  }

  /** True while a response is pending, to a request or to the greeting. */
  private get isResponsePending(): boolean {
    return this.pending.size > 0 || this.lastId !== '';
  }

  private watch(socket: Socket): void {
    clearTimeout(this.watchdog);
    const delay = this.isResponsePending ? pendingPingDelay : idlePingDelay;
    this.watchdog = setTimeout(() => this.probe(socket), delay);
  }

  private probe(socket: Socket): void {
    clearTimeout(this.watchdog);
    const pending = [...this.pending.values()];
    const sendTime = pending.reduce((sum, { text }) => sum + text.length, 0) / minCharsPerMillisecond;
    const since = phoneMillis() - responseTimeout * this.timeoutFactor - sendTime;
    if (pending.some(({ sentAt = since }) => sentAt < since)) {
      this.renew(socket);
      return;
    }
    this.watchdog = setTimeout(() => this.renew(socket), pingTimeout * this.timeoutFactor + sendTime);
    this.askTime('ping');
  }

  private askTime(op: 'hello' | 'ping', args: Readonly<Record<string, unknown>> = {}): string {
    const id = this.newId();
    this.clockQuestion = { id, askedAt: performance.now(), askedAtDate: phoneMillis() };
    this.send(toText({ ...args, id, op }));
    return id;
  }

  /** Estimates that the response took half of the round trip. It may have taken anything from none to all of it. */
  private learnTime({ result }: ServerMessage): void {
    const time = (result as Partial<ServerClock> | null | undefined)?.time;
    const { askedAt, askedAtDate } = this.clockQuestion;
    // A phone that was locked reads the response when it wakes up. `performance.now()` may have stood still until then.
    const uncertainty = Math.max(performance.now() - askedAt, phoneMillis() - askedAtDate) / 2;
    if (time !== undefined) this.events.clockTold?.(time + uncertainty, uncertainty);
  }

  private renew(socket: Socket): void {
    if (this.isResponsePending) this.timeoutFactor = Math.min(this.timeoutFactor * 2, 8);
    this.drop(socket);
    socket.close();
  }

  /** Checks the connection: a phone that has slept or changed networks may not notice that it is dead. */
  private readonly checkConnection = (): void => {
    if (this.isOpen && this.socket) this.probe(this.socket);
    else this.open();
  };
}
