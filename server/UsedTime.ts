/** Milliseconds in which used time drops to half. */
const halfLife = 10_000;
/** Half-lives after which it no longer matters. */
const memory = 10;

interface Used {
  readonly milliseconds: number;
  readonly at: number;
}

/** Keeps how much processing time players and networks have used lately. */
export class UsedTime {
  /** By payer, the latest last. */
  private readonly used = new Map<unknown, Used>();

  constructor(private readonly clock = () => performance.now()) {}

  add(payers: readonly unknown[], milliseconds: number): void {
    const at = this.clock();
    for (const payer of payers) {
      const total = this.of(payer, at) + milliseconds;
      this.used.delete(payer);
      this.used.set(payer, { milliseconds: total, at });
    }
    for (const [payer, { at: last }] of this.used) {
      if (at - last < memory * halfLife) return;
      this.used.delete(payer);
    }
  }

  by(payers: readonly unknown[]): number {
    const now = this.clock();
    return payers.reduce<number>((sum, payer) => sum + this.of(payer, now), 0);
  }

  private of(payer: unknown, now: number): number {
    const { milliseconds = 0, at = now } = this.used.get(payer) ?? {};
    return milliseconds * 0.5 ** ((now - at) / halfLife);
  }
}
