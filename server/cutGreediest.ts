interface Client {
  /** The player and the network. */
  readonly payers: readonly unknown[];
  disconnect(): void;
}

/**
 * Disconnects one client if all of them together hold more than `most`: one of the player and network that hold the
 * most. So many small connections don't push out others.
 */
export function cutGreediest<Of extends Client>(
  clients: Iterable<Of>,
  most: number,
  amountOf: (client: Of) => number,
): void {
  const all = [...clients].map((client) => ({ client, amount: amountOf(client) }));
  if (all.reduce((sum, { amount }) => sum + amount, 0) <= most) return;
  const held = new Map<unknown, number>();
  for (const { client, amount } of all) {
    for (const payer of client.payers) held.set(payer, (held.get(payer) ?? 0) + amount);
  }
  const greedOf = ({ client, amount }: (typeof all)[number]) =>
    client.payers.reduce<number>((sum, payer) => sum + (held.get(payer) ?? 0), amount);
  const [first, ...others] = all;
  others.reduce((worst, one) => (greedOf(one) > greedOf(worst) ? one : worst), first!).client.disconnect();
}
