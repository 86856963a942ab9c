import { BehaviorSubject } from 'rxjs';
import { BackendError } from '../BackendError';
import { phoneMillis } from '../clock';
import { type Changes, pieceMark, type ServerClock, type ServerMessage } from '../shared/protocol';
import { fromText, toText } from '../shared/values';
import type { Outbox, UnsentWrite } from './Outbox';
import { PendingRequests, type RequestOptions } from './PendingRequests';

/** The part of a WebSocket that is used here. Implemented by browsers, by the `ws` package and by `HostedSocket`. */
export interface Socket {
  onopen: (() => void) | null;
  onmessage: ((event: { data: unknown }) => void) | null;
  onclose: (() => void) | null;
  onerror: ((event: never) => void) | null;
  /** True while a long response arrives. Only for hosted projects, whose responses come whole and beside each other. */
  readonly isReceiving?: boolean;
  send(text: string): void;
  close(): void;
}

/** Messages of a hosted project come from within the game, so they aren't converted to text. */
const readMessage = (data: unknown) => (typeof data === 'string' ? fromText(data) : data) as ServerMessage;

export interface ConnectionEvents {
  /** Returns the first message of each connection, which says who is signed in. */
  greeting(): Readonly<Record<string, unknown>>;
  greeted(answer: ServerMessage): void;
  /** Called with the backend's current time, which is accurate to `uncertainty` milliseconds. */
  clockTold?(time: number, uncertainty: number): void;
  /** Reconnected: subscribe to everything again. */
  reopened(): void;
  /** Called with each part of a complete update. */
  changed(changes: Changes): void;
  /** Called instead if the connection is lost before the update is complete. The next connection brings the rest. */
  brokenOff(changes: Changes): void;
  /** All changes of an update have been applied: notify the subscribers. */
  updated(): void;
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
/** Characters from which a message holds up the next one on a slow connection. */
const longMessage = 1000;
/**
 * Milliseconds after the last long message, or piece of one, until which another one may be on its way. The slowest phones
 * get a piece within three seconds, or within five if the game loads something else, too.
 */
const longPause = 6000;

/**
 * The connection to the server, which reconnects by itself. What arrives takes effect in whole updates: usually that is
 * one message; after a reconnect, it is all that the phone has missed. If the connection is lost again before, nothing
 * of it takes effect, and the next connection brings the rest.
 */
export class ServerConnection {
  /** True once the phone has caught up. */
  readonly connected = new BehaviorSubject(false);
  /** True as soon as something can be sent. */
  isOpen = false;
  private readonly requests: PendingRequests;
  private socket: Socket | undefined;
  private greetingId = '';
  /** The last message that the backend answers with its time. */
  private clockQuestion = { id: '', askedAt: 0, askedAtDate: 0 };
  /** Id of the last message sent after reconnecting. Its response ends the update; then this is empty. */
  private lastId = '';
  /** Id of the last message sent by `tell`, until it is answered. */
  private lastToldId = '';
  /** The beginning of a long message that is still arriving. */
  private begun = '';
  /** When a long message, or a piece of one, last arrived on this connection. */
  private busyAt = Number.NEGATIVE_INFINITY;
  /** The messages of the present update. */
  private arrived: ServerMessage[] = [];
  private isClosed = false;
  private failures = 0;
  private retry: ReturnType<typeof setTimeout> | undefined;
  private watchdog: ReturnType<typeof setTimeout> | undefined;
  /** True if nothing has arrived since the last ping. */
  private isTesting = false;
  /**
   * Factor on the timeouts. Grows each time the connection seemed dead, since a large response may just have been
   * slow and has to arrive at some point.
   */
  private timeoutFactor = 1;

  constructor(
    private readonly openSocket: () => Socket,
    private readonly events: ConnectionEvents,
    outbox: Outbox,
  ) {
    this.requests = new PendingRequests(this, outbox);
    globalThis.addEventListener?.('online', this.checkConnection);
    globalThis.addEventListener?.('visibilitychange', this.checkConnection);
  }

  open(): void {
    clearTimeout(this.retry);
    if (this.isClosed || this.socket) return;
    const socket = this.openSocket();
    this.socket = socket;
    this.awaitMessage();
    socket.onopen = () => this.greet();
    socket.onmessage = ({ data }) => {
      if (this.socket === socket) this.hear(data);
    };
    socket.onerror = () => {};
    socket.onclose = () => this.drop(socket);
  }

  /** Connects anew. Nothing that is still on its way takes effect. */
  restart(): void {
    const { socket } = this;
    if (socket) this.drop(socket);
    socket?.close();
    this.open();
  }

  /** Throws at once if the request can never be sent. */
  request(
    op: string,
    args: Readonly<Record<string, unknown>>,
    options: RequestOptions = {},
  ): Promise<unknown> {
    if (this.isClosed) throw new BackendError('unavailable', 'The backend is closed');
    const answer = this.requests.add(op, args, options);
    if (this.isOpen && this.requests.size === 1) this.awaitMessage();
    return answer;
  }

  isPending(id: string): boolean {
    return this.requests.has(id);
  }

  /** Sends a request again that an earlier run of the game has left unanswered. */
  resume(write: UnsentWrite, options: RequestOptions): Promise<unknown> {
    return this.requests.resume(write, options);
  }

  /**
   * Sends a message without waiting for a response, for messages that lose their meaning when the connection is cut.
   */
  tell(op: string, args: Readonly<Record<string, unknown>> = {}): void {
    this.lastToldId = this.requests.newId();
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
    this.requests.giveUpAll(reason);
  }

  /** True while long messages arrive. Whatever comes after them has to wait. */
  private get isReceiving(): boolean {
    return this.socket?.isReceiving ?? performance.now() - this.busyAt < longPause;
  }

  /** True if a response may still come after so many milliseconds, since long messages in either direction are first. */
  isBusy(waited: number): boolean {
    // Pictures, which are sent beside this connection, may take half of the time.
    return this.isReceiving || (this.isOpen && waited < 2 * this.requests.sendTime);
  }

  send(text: string): void {
    if (this.isOpen) this.socket?.send(text);
  }

  private greet(): void {
    this.isOpen = true;
    this.greetingId = this.askTime('hello', { ...this.events.greeting(), takesPieces: true });
    this.lastId = this.requests.newId();
    this.lastToldId = '';
    this.requests.sendAgain();
    this.events.reopened();
    this.send(toText({ id: this.lastId, op: 'ping' }));
    this.awaitMessage();
  }

  private hear(data: unknown): void {
    if (typeof data === 'string' && data.length > longMessage) this.busyAt = performance.now();
    // Pings go on while long messages arrive, or the server would take the connection for dead.
    if (this.isTesting || !this.isReceiving) this.awaitMessage();
    if (typeof data !== 'string' || !data.startsWith(pieceMark)) this.receive(readMessage(data));
    else if (data === pieceMark) {
      const whole = this.begun;
      this.begun = '';
      this.receive(readMessage(whole));
    } else this.begun += data.slice(pieceMark.length);
  }

  private receive(message: ServerMessage): void {
    if (message.id === this.clockQuestion.id) this.learnTime(message);
    if (message.id === this.greetingId) this.events.greeted(message);
    if (message.id === this.lastToldId) this.lastToldId = '';
    this.requests.hear(message);
    this.arrived.push(message);
    const hasCaughtUp = message.id === this.lastId;
    if (hasCaughtUp) {
      this.lastId = '';
      this.failures = 0;
    }
    if (!this.lastId && !message.isPart) this.update();
    if (!this.isResponsePending) this.timeoutFactor = 1;
    this.events.message(message);
    if (hasCaughtUp) this.connected.next(true);
  }

  /** Applies all that has arrived, notifies the subscribers, and then settles the promises of answered requests. */
  private update(): void {
    const settle = this.arrived.splice(0).map((message) => {
      const settleOne = this.requests.finish(message);
      if (message.changes) this.events.changed(message.changes);
      return settleOne;
    });
    this.events.updated();
    this.requests.settleShown();
    for (const settleOne of settle) settleOne();
  }

  private drop(socket: Socket): void {
    if (this.socket !== socket) return;
    this.socket = undefined;
    this.isOpen = false;
    this.begun = '';
    this.busyAt = Number.NEGATIVE_INFINITY;
    for (const { changes } of this.arrived.splice(0)) if (changes) this.events.brokenOff(changes);
    this.lastId = '';
    clearTimeout(this.watchdog);
    const wait = Math.min(100 * 2 ** this.failures, maxRetryDelay);
    this.failures += 1;
    this.retry = setTimeout(() => this.open(), wait * (0.75 + Math.random() / 2));
    if (this.connected.value) this.connected.next(false);
  }

  /** True while a response is pending, to a request or to the greeting. */
  private get isResponsePending(): boolean {
    return this.requests.size > 0 || this.lastId !== '';
  }

  /** Tests the connection if no message arrives for some time. */
  private awaitMessage(): void {
    const { socket } = this;
    clearTimeout(this.watchdog);
    this.isTesting = false;
    const delay = this.isResponsePending ? pendingPingDelay : idlePingDelay;
    if (socket) this.watchdog = setTimeout(() => this.probe(socket), delay);
  }

  private probe(socket: Socket): void {
    clearTimeout(this.watchdog);
    const { sendTime } = this.requests;
    const waitTime = responseTimeout * this.timeoutFactor + sendTime;
    if (!this.isReceiving && this.requests.isWaitingSince(phoneMillis() - waitTime)) {
      this.renew(socket);
      return;
    }
    this.watchdog = setTimeout(() => this.renew(socket), pingTimeout * this.timeoutFactor + sendTime);
    this.isTesting = true;
    this.askTime('ping');
  }

  private askTime(op: 'hello' | 'ping', args: Readonly<Record<string, unknown>> = {}): string {
    const id = this.requests.newId();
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
