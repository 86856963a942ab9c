import { day } from '../../state/durations';
import { phoneMillis } from '../clock';
import { type KeyValueStorage, keysIn, saveItem } from '../storage';

export interface UnsentWrite {
  readonly id: string;
  readonly playerId: string;
  readonly at: number;
  readonly text: string;
  /** Set until it is sent for the first time. The server can't have processed it yet, however old it is. */
  readonly isNew?: true;
}

const prefix = 'backend.write.';
/** Milliseconds. Shorter than the time for which the server remembers the requests that it has processed. */
const lifetime = 21 * day;
/** True if the server may soon forget a request of that time. Sent again, it could be processed twice. */
export const isTooOld = (sentAt: number): boolean => !(phoneMillis() - sentAt < lifetime);

/**
 * Writes that the server hasn't confirmed yet. They are saved on the phone, so that they survive closing the game.
 */
export class Outbox {
  /** Grows with each write, even if the phone's clock goes back, so that they stay in order. */
  private latest = 0;

  constructor(private readonly storage: KeyValueStorage) {}

  /** `at` is given when the write replaces an older one and takes its place in the order. */
  keep(id: string, playerId: string, text: string, at?: number): void {
    this.save({ id, playerId, at: at ?? this.now(), text });
  }

  /** Keeps a write that can't be sent yet. */
  keepNew(id: string, playerId: string, text: string): void {
    this.save({ id, playerId, at: this.now(), text, isNew: true });
  }

  drop(id: string): void {
    this.storage.removeItem(prefix + id);
  }

  /** Returns this player's unsent writes, oldest first. Those of other players wait until they sign in again. */
  open(playerId: string): UnsentWrite[] {
    const writes: UnsentWrite[] = [];
    for (const key of keysIn(this.storage, prefix)) {
      const write = JSON.parse(this.storage.getItem(key) ?? '{}') as UnsentWrite;
      if (!write.isNew && isTooOld(write.at)) this.storage.removeItem(key);
      else if (write.playerId === playerId) writes.push(write);
    }
    const order = ({ id }: UnsentWrite) => Number(id.slice(id.lastIndexOf('-') + 1));
    return writes.sort((a, b) => a.at - b.at || order(a) - order(b));
  }

  private now(): number {
    this.latest = Math.max(this.latest + 1, phoneMillis());
    return this.latest;
  }

  private save(write: UnsentWrite): void {
    saveItem(this.storage, prefix + write.id, JSON.stringify(write));
  }
}
