/** All of them together. The longest message, or the largest file, has 8 MB. */
const maxBytes = 64 * 1024 * 1024;

interface Sender {
  bytes: number;
  readonly cut: () => void;
}

/**
 * Messages and files of which a part has arrived lie in the memory until they are whole. When they take too much of it,
 * the senders who have been at it longest are cut off: players are done within seconds. This needs no limit for each
 * address, behind which there may be a whole school, or a proxy with all players.
 */
export class UnfinishedMessages {
  /** Who began first comes first. */
  private readonly senders = new Map<object, Sender>();
  private total = 0;

  /** Notes how much of its message a sender has sent so far, and how to cut it off. */
  note(sender: object, bytes: number, cut: () => void): void {
    const known = this.senders.get(sender);
    this.total += bytes - (known?.bytes ?? 0);
    if (known) known.bytes = bytes;
    else this.senders.set(sender, { bytes, cut });
    for (const [oldest, { cut: cutOff }] of this.senders) {
      if (this.total <= maxBytes) return;
      this.end(oldest);
      cutOff();
    }
  }

  /** The message is whole, or nothing more of it will come. */
  end(sender: object): void {
    this.total -= this.senders.get(sender)?.bytes ?? 0;
    this.senders.delete(sender);
  }
}
