import { day } from '../../state/durations';
import { phoneMillis } from '../clock';
import { type KeyValueStorage, keysIn, saveItem } from '../storage';

export interface UnsentWrite {
  readonly id: string;
  readonly playerId: string;
  /** When it was made, for the order. */
  readonly at: number;
  readonly text: string;
  /** Set until it is sent for the first time. The server can't have processed it yet, however old it is. */
  readonly isNew?: true;
  /** When it was first sent. Missing in a write that an older version of the game has kept. */
  readonly sentAt?: number;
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

  /** Returns the time for a new write. */
  now(): number {
    this.latest = Math.max(this.latest + 1, phoneMillis());
    return this.latest;
  }

  keep(write: UnsentWrite): void {
    saveItem(this.storage, prefix + write.id, JSON.stringify(write));
  }

  drop(id: string): void {
    this.storage.removeItem(prefix + id);
  }

  /** Returns this player's unsent writes, oldest first. Those of other players wait until they sign in again. */
  open(playerId: string): UnsentWrite[] {
    const writes: UnsentWrite[] = [];
    for (const key of keysIn(this.storage, prefix)) {
      const write = JSON.parse(this.storage.getItem(key) ?? '{}') as UnsentWrite;
      if (!write.isNew && isTooOld(write.sentAt ?? write.at)) this.storage.removeItem(key);
      else if (write.playerId === playerId) writes.push(write);
    }
    const order = ({ id }: UnsentWrite) => Number(id.slice(id.lastIndexOf('-') + 1));
    return writes.sort((a, b) => a.at - b.at || order(a) - order(b));
  }
}
