/** Milliseconds in which used time drops to half. */
const halfLife = 10_000;
/** Half-lives after which it no longer matters. */
const memory = 10;
/**
 * Number of busy players in a network from which on they wait longer than others. A family or a class shares one, and so
 * do phones of the same operator; but guests cost nothing, so an attacker may be thousands of players.
 */
const usualPlayers = 10;

interface Used {
  readonly milliseconds: number;
  readonly at: number;
}

/** Keeps how much processing time players and networks have used lately. */
export class UsedTime {
  /** By payer, the latest last. */
  private readonly used = new Map<unknown, Used>();

  add(payers: readonly unknown[], milliseconds: number): void {
    const at = performance.now();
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

  /** The last payer is the network. */
  by(payers: readonly unknown[]): number {
    const now = performance.now();
    const [network = 0, player = 0] = payers.map((payer) => this.of(payer, now)).reverse();
    return Math.max(player, network / usualPlayers);
  }

  private of(payer: unknown, now: number): number {
    const { milliseconds = 0, at = now } = this.used.get(payer) ?? {};
    return milliseconds * 0.5 ** ((now - at) / halfLife);
  }
}
