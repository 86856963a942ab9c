/** Limit for all of them together. A single message or file may have 8 MB. */
const maxBytes = 64 * 1024 * 1024;

interface Sender {
  bytes: number;
  readonly cut: () => void;
}

/**
 * Messages and files that have arrived in part stay in memory until they are complete. If they take too much memory,
 * the oldest senders are disconnected, since real players are done within seconds. There is no limit per IP address,
 * which may be that of a whole school or of a proxy for all players.
 */
export class UnfinishedMessages {
  /** Oldest first. */
  private readonly senders = new Map<object, Sender>();
  private total = 0;

  /** Updates how many bytes a sender has sent so far. `cut` disconnects the sender. */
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

  /** Called when the message is complete or the sender has disconnected. */
  end(sender: object): void {
    this.total -= this.senders.get(sender)?.bytes ?? 0;
    this.senders.delete(sender);
  }
}
