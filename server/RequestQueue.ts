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
/**
 * Milliseconds for which the next requests are chosen together, since looking at thousands that wait takes longer than
 * most requests.
 */
const choiceTime = 5;
/** Players and networks count as equal if their processing times differ by no more than this, in milliseconds. */
const sameCost = 1;
/** Every tenth choice is for the oldest requests of a kind, so that greedy players aren't left out for ever. */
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
  /** Those whose turn it is until `chosenUntil`, the next one last. */
  private chosen: Sender[] = [];
  private chosenUntil = 0;
  private isQuickWaiting = false;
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
    if (this.chosen.length === 0 || performance.now() >= this.chosenUntil) this.choose();
    const sender = this.chosen.pop()!;
    const request = sender.requests.shift()!;
    this.waiting.delete(sender);
    const { isLong } = request;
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
      // Never saves up for two long requests: a quick one may have taken long because the computer was busy.
      const credit = Math.min(this.longCredit, 0);
      if (!isLong) this.longCredit = credit + used * longShare;
      else if (this.isQuickWaiting) this.longCredit = credit - used * (1 - longShare);
      if (sender.requests.length > 0) this.waiting.add(sender);
      this.isRunning = false;
      this.goOn();
    }
  }

  private choose(): void {
    const [quick, long]: [Sender[], Sender[]] = [[], []];
    for (const sender of this.waiting) (sender.requests[0]!.isLong ? long : quick).push(sender);
    this.isQuickWaiting = quick.length > 0;
    const isLong = quick.length === 0 || (long.length > 0 && this.longCredit > 0);
    this.chosen = this.next(isLong ? long : quick).reverse();
    this.chosenUntil = performance.now() + choiceTime;
  }

  /** Returns those whose turn it is, in order of arrival. */
  private next(senders: Sender[]): Sender[] {
    if (senders.length === 1 || ++this.turns % fairTurn === 0) return senders;
    const costs = senders.map(({ connection }) => this.used.by(connection.payers));
    const least = costs.reduce((one, other) => Math.min(one, other));
    return senders.filter((_, at) => costs[at]! <= least + sameCost);
  }
}
