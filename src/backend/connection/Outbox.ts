import { phoneMillis } from '../clock';
import { type KeyValueStorage, saveItem } from '../storage';

export interface UnsentWrite {
  readonly id: string;
  readonly playerId: string;
  readonly at: number;
  readonly text: string;
}

const prefix = 'backend.write.';
/** Well within the time for which the server remembers what it has carried out. */
const lifetime = 21 * 24 * 60 * 60 * 1000;
/** Whether the server may soon forget what it answered to a request of that time: it must not get that again. */
export const isTooOld = (sentAt: number): boolean => !(phoneMillis() - sentAt < lifetime);

/** Writes that the server has not confirmed, kept on the phone: they outlive the game being closed. */
export class Outbox {
  /** Never steps back, though the phone's clock may: writes keep their order. */
  private latest = 0;

  constructor(private readonly storage: KeyValueStorage) {}

  /** `at` when the letter takes the place of an older one. */
  keep(id: string, playerId: string, text: string, at?: number): void {
    this.latest = Math.max(this.latest, phoneMillis());
    const write: UnsentWrite = { id, playerId, at: at ?? this.latest, text };
    saveItem(this.storage, prefix + id, JSON.stringify(write));
  }

  drop(id: string): void {
    this.storage.removeItem(prefix + id);
  }

  /** What the player left unsent, oldest first. What others left waits for them. */
  open(playerId: string): UnsentWrite[] {
    const writes: UnsentWrite[] = [];
    const keys = Array.from({ length: this.storage.length }, (_, index) => this.storage.key(index));
    for (const key of keys) {
      if (!key?.startsWith(prefix)) continue;
      const write = JSON.parse(this.storage.getItem(key) ?? '{}') as UnsentWrite;
      if (isTooOld(write.at)) this.storage.removeItem(key);
      else if (write.playerId === playerId) writes.push(write);
    }
    const order = ({ id }: UnsentWrite) => Number(id.slice(id.lastIndexOf('-') + 1));
    return writes.sort((a, b) => a.at - b.at || order(a) - order(b));
  }
}
