import type { UnfinishedMessages } from './UnfinishedMessages';
import { UsedTime } from './UsedTime';

/** Processes a request. With `isQuick` it may return false: the request takes long and hasn't changed anything yet. */
type Work = (message: string, isQuick: boolean) => boolean;

interface Request {
  readonly run: () => boolean;
  isLong: boolean;
}

/** The requests of one connection. */
interface Sender {
  readonly connection: Connection;
  /** In order of arrival. */
  readonly requests: Request[];
}

interface Connection {
  /**
   * Whose processing time the requests take: the player, if known, and the network, however many connections they open.
   */
  readonly payers: readonly unknown[];
}

/** In bytes. Longer messages always count as long requests, as parsing them takes time. */
const maxQuickLength = 256 * 1024;
/** Every tenth request is the oldest of its kind, so that greedy players aren't left out for ever. */
const fairTurn = 10;
/** Part of the time that long requests get while quick ones are waiting. */
const longShare = 0.2;

/**
 * Processes requests one at a time and reads from the network in between. Quick requests get most of the time, and among
 * requests of a kind, those of players and networks come first that have used the least. So a few clients with long
 * requests delay each other, but nobody else.
 */
export class RequestQueue {
  private readonly senders = new WeakMap<Connection, Sender>();
  private readonly used = new UsedTime();
  /** In order of arrival. */
  private readonly waiting = new Set<Sender>();
  private turns = 0;
  /** Milliseconds that long requests may use although quick ones are waiting. */
  private longCredit = 0;
  private isRunning = false;

  constructor(private readonly unfinished: UnfinishedMessages) {}

  /** `cut` is called if the waiting messages take too much memory. It has to close the connection. */
  add(connection: Connection, message: Buffer, work: Work, cut: () => void = () => {}): void {
    const isLong = message.length > maxQuickLength;
    let rest: Buffer | undefined = message;
    const drop = () => {
      rest = undefined;
      cut();
    };
    if (isLong) this.unfinished.note(message, message.length, drop);
    const request: Request = {
      isLong,
      run: () => {
        const isDone = !rest || work(rest.toString(), !request.isLong);
        if (isDone) this.unfinished.end(message);
        return isDone;
      },
    };
    this.wait(connection, request);
  }

  /** Does other work when it is its turn: a part of a page or file. */
  run<Answer>(payers: readonly unknown[], work: () => Answer, isLong = true): Promise<Answer> {
    return new Promise((resolve, reject) => {
      const run = () => {
        try {
          resolve(work());
        } catch (error) {
          reject(error);
        }
        return true;
      };
      this.wait({ payers }, { run, isLong });
    });
  }

  private wait(connection: Connection, request: Request): void {
    const sender = this.senders.get(connection) ?? { connection, requests: [] };
    this.senders.set(connection, sender);
    sender.requests.push(request);
    this.waiting.add(sender);
    this.goOn();
  }

  private goOn(): void {
    if (this.isRunning || this.waiting.size === 0) return;
    this.isRunning = true;
    setImmediate(() => this.takeTurn());
  }

  private takeTurn(): void {
    const [quick, long]: [Sender[], Sender[]] = [[], []];
    for (const sender of this.waiting) (sender.requests[0]!.isLong ? long : quick).push(sender);
    const isLong = quick.length === 0 || (long.length > 0 && this.longCredit > 0);
    const sender = this.next(isLong ? long : quick);
    const request = sender.requests.shift()!;
    this.waiting.delete(sender);
    const { payers } = sender.connection;
    const start = performance.now();
    try {
      if (!request.run()) {
        request.isLong = true;
        sender.requests.unshift(request);
      }
    } finally {
      const used = performance.now() - start;
      this.used.add(payers, used);
      if (!isLong) this.longCredit = Math.min(this.longCredit, 0) + used * longShare;
      else if (quick.length > 0) this.longCredit -= used * (1 - longShare);
      if (sender.requests.length > 0) this.waiting.add(sender);
      this.isRunning = false;
      this.goOn();
    }
  }

  private next(senders: readonly Sender[]): Sender {
    let [best, least] = [senders[0]!, Number.POSITIVE_INFINITY];
    if (senders.length === 1 || ++this.turns % fairTurn === 0) return best;
    for (const sender of senders) {
      const cost = this.used.by(sender.connection.payers);
      if (cost < least) [best, least] = [sender, cost];
    }
    return best;
  }
}
