/** Estimates the bytes of memory that the watches of each client take. */
export class WatchMemory {
  private readonly clients = new Map<object, number>();
  total = 0;

  of(client: object): number {
    return this.clients.get(client) ?? 0;
  }

  /** Use a negative number for a watch that has ended. */
  add(client: object, bytes: number): void {
    const now = this.of(client) + bytes;
    this.total += bytes;
    if (now === 0) this.clients.delete(client);
    else this.clients.set(client, now);
  }
}
