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

/** The part of a WebSocket that the line uses; browsers have it, and so has the `ws` package. */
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
  /** When it left the phone for the first time. Without it the backend cannot have it. */
  firstSentAt?: number;
  sentAt?: number;
}

/** A hosted project is heard within the game itself, where nothing has to become text. */
const readMessage = (data: unknown) => (typeof data === 'string' ? fromText(data) : data) as ServerMessage;

export interface RequestOptions {
  /** For questions: gives up with `unavailable` after this many milliseconds; others wait for the connection. */
  readonly timeout?: number;
  /** Called before the promise settles, in the same step as the changes that came with the answer. */
  readonly settled?: () => void;
  /** Keeps the request for this player until it is answered, even when the game is closed meanwhile. */
  readonly persistFor?: string;
  /**
   * Takes the request back. It fails at once only if it has never left the phone. Otherwise the backend is asked what
   * became of it, and never carries it out from then on: until it has answered nobody knows, and the promise waits.
   */
  readonly signal?: AbortSignal;
}

export interface ConnectionEvents {
  /** What the line says first: who is signed in. */
  greeting(): Readonly<Record<string, unknown>>;
  greeted(answer: ServerMessage): void;
  /** The backend's time at the moment, wrong by `uncertainty` milliseconds at most. */
  clockTold?(time: number, uncertainty: number): void;
  /** Connected again: ask anew for everything that is watched. */
  reopened(): void;
  changed(changes: Changes): void;
  /** A message has been taken in whole: now the game may be told. */
  flush(): void;
  /** What the server says of its own accord. */
  message(message: ServerMessage): void;
}

/** Whoever waits for an answer should have it before they are told to try again. */
const maxRetryDelay = 2000;
/** After this long without a word the line is tried with a ping; sooner while an answer is awaited. */
const silence = 15_000;
const impatience = 3000;
/** A ping that is not answered by then finds the line dead, unless much is on its way before it. */
const pingTimeout = 5000;
/** Who gets other answers but not this one for so long asks again on a new line. */
const responseTimeout = 20_000;
/** Characters in a millisecond on the slowest line that is still one. */
const slowestPace = 10;

/**
 * The one line to the server. It comes back by itself and then sends again, in order, what was not answered;
 * the server knows what it has carried out already. Until it has caught up, the game is told nothing, so that
 * nobody sees the moment in between.
 */
export class ServerConnection {
  readonly connected = new BehaviorSubject(false);
  private socket: Socket | undefined;
  private isOpen = false;
  private greetingId = '';
  /** The last message that the backend answers with its time. */
  private clockQuestion = { id: '', askedAt: 0 };
  /** Answered last after a reconnection; empty when the line has caught up. */
  private lastId = '';
  private readonly pending = new Map<string, Pending>();
  /** Promises that settle once the game has been told what came with their answers. */
  private answered: Array<() => void> = [];
  private isClosed = false;
  private failures = 0;
  private retry: ReturnType<typeof setTimeout> | undefined;
  /** Runs while the backend has asked for time. */
  private pause: ReturnType<typeof setTimeout> | undefined;
  private watchdog: ReturnType<typeof setTimeout> | undefined;
  /** Grows with each line found dead: a large answer may only have been slow, and must arrive some time. */
  private leniency = 1;
  private count = 0;
  private readonly run = randomId(16);

  constructor(
    private readonly openSocket: () => Socket,
    private readonly events: ConnectionEvents,
    private readonly outbox: Outbox,
  ) {
    globalThis.addEventListener?.('online', this.wake);
    globalThis.addEventListener?.('visibilitychange', this.wake);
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

  /** Throws at once what can never be sent. */
  request(
    op: string,
    args: Readonly<Record<string, unknown>>,
    options: RequestOptions = {},
  ): Promise<unknown> {
    if (this.isClosed) throw new BackendError('unavailable', 'The backend is closed');
    if (options.signal?.aborted) throw new BackendError('unavailable', 'The request was taken back');
    const id = this.newId();
    const text = toText({ ...args, id, op });
    // A character takes up to three bytes on the line.
    if (text.length > messageLimit / 3)
      throw new BackendError('invalid-argument', 'The request is too large');
    // What may be taken back is kept when it is sent: until then no other page can find it and send it.
    if (options.persistFor && !options.signal) this.outbox.keep(id, options.persistFor, text);
    return this.enqueue(id, text, options);
  }

  /** Sends again what an earlier run of the game left unanswered. */
  resume({ id, text, playerId, at }: UnsentWrite, options: RequestOptions): Promise<unknown> {
    return this.enqueue(id, text, { ...options, persistFor: playerId }, at);
  }

  /** For what means nothing any more once the connection is cut. */
  tell(op: string, args: Readonly<Record<string, unknown>> = {}): void {
    this.send(toText({ ...args, id: this.newId(), op }));
  }

  close(): void {
    if (this.isClosed) return;
    this.isClosed = true;
    globalThis.removeEventListener?.('online', this.wake);
    globalThis.removeEventListener?.('visibilitychange', this.wake);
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

  /** Asks for nothing any more that was asked for so far. What is kept for its player can still be resumed. */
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

  /** Unique for ever: what is sent again after a lost connection is not carried out again. */
  private newId(): string {
    this.count += 1;
    return `${this.run}-${this.count}`;
  }

  private greet(): void {
    this.isOpen = true;
    this.greetingId = this.askTime('hello', this.events.greeting());
    this.lastId = this.newId();
    for (const pending of this.pending.values()) this.ask(pending);
    this.events.reopened();
    this.send(toText({ id: this.lastId, op: 'ping' }));
    if (this.socket) this.watch(this.socket);
  }

  private receive(message: ServerMessage): void {
    if (this.socket) this.watch(this.socket);
    if (message.id === this.clockQuestion.id) this.learnTime(message);
    if (message.id === this.greetingId) this.events.greeted(message);
    if (message.changes) this.events.changed(message.changes);
    const pending = message.id === undefined ? undefined : this.pending.get(message.id);
    if (pending && message.error?.code === 'unavailable') this.hold();
    else if (pending) {
      const { error } = message;
      this.outbox.drop(pending.id);
      this.settle(pending, () =>
        error
          ? pending.reject(new BackendError(error.code, error.message, error.details))
          : pending.resolve(message.result),
      );
    }
    const hasCaughtUp = message.id === this.lastId;
    if (hasCaughtUp) {
      this.lastId = '';
      this.failures = 0;
      if (!this.isAwaiting) this.leniency = 1;
    }
    this.flush();
    this.events.message(message);
    if (hasCaughtUp) this.connected.next(true);
  }

  /** The backend cannot do it now, with a full disk for example: all that is unanswered is sent again, in order. */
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

  /** Tells the game what is new, unless the line is still catching up. */
  flush(): void {
    if (this.lastId) return;
    this.events.flush();
    for (const settle of this.answered.splice(0)) settle();
  }

  private settle(pending: Pending, answer: () => void): void {
    this.pending.delete(pending.id);
    if (!this.isAwaiting) this.leniency = 1;
    clearTimeout(pending.timer);
    pending.settled?.();
    this.answered.push(answer);
  }

  private giveUp(pending: Pending, reason: string): void {
    this.settle(pending, () => pending.reject(new BackendError('unavailable', reason)));
    this.flush();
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

  /** From now on the backend is only asked what became of it. Whichever is answered first says the same. */
  private strike(pending: Pending): void {
    const { id, persistFor, firstSentAt } = pending;
    pending.text = toText({ id, op: 'strike' });
    if (persistFor) this.outbox.keep(id, persistFor, pending.text, firstSentAt);
  }

  private drop(socket: Socket): void {
    if (this.socket !== socket) return;
    this.socket = undefined;
    this.isOpen = false;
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

  /** The server owes an answer: to a request, or to the greeting. */
  private get isAwaiting(): boolean {
    return this.pending.size > 0 || this.lastId !== '';
  }

  private watch(socket: Socket): void {
    clearTimeout(this.watchdog);
    const patience = this.isAwaiting ? impatience : silence;
    this.watchdog = setTimeout(() => this.probe(socket), patience);
  }

  private probe(socket: Socket): void {
    clearTimeout(this.watchdog);
    const pending = [...this.pending.values()];
    const onItsWay = pending.reduce((sum, { text }) => sum + text.length, 0) / slowestPace;
    const since = phoneMillis() - responseTimeout * this.leniency - onItsWay;
    if (pending.some(({ sentAt = since }) => sentAt < since)) {
      this.renew(socket);
      return;
    }
    this.watchdog = setTimeout(() => this.renew(socket), pingTimeout * this.leniency + onItsWay);
    this.askTime('ping');
  }

  private askTime(op: 'hello' | 'ping', args: Readonly<Record<string, unknown>> = {}): string {
    const id = this.newId();
    this.clockQuestion = { id, askedAt: performance.now() };
    this.send(toText({ ...args, id, op }));
    return id;
  }

  /** The answer was on its way for half of the time, or for all or nothing of it. */
  private learnTime({ result }: ServerMessage): void {
    const time = (result as Partial<ServerClock> | null | undefined)?.time;
    const uncertainty = (performance.now() - this.clockQuestion.askedAt) / 2;
    if (time !== undefined) this.events.clockTold?.(time + uncertainty, uncertainty);
  }

  private renew(socket: Socket): void {
    if (this.isAwaiting) this.leniency = Math.min(this.leniency * 2, 8);
    this.drop(socket);
    socket.close();
  }

  /** A phone that slept or changed networks may hold a dead connection without knowing. */
  private readonly wake = (): void => {
    if (this.isOpen && this.socket) this.probe(this.socket);
    else this.open();
  };
}
