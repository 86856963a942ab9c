/** Gives real numbers in [0, 1), as `Math.random` does. */
export type Random = () => number;

export const pickIndex = (random: Random, count: number): number => Math.floor(random() * count);

export function pickOne<Item>(random: Random, items: readonly Item[]): Item | undefined {
  return items[pickIndex(random, items.length)];
}

/**
 * Frozen: shuffles that players see again in a replay come from here, on every device and in every
 * later version. Integers below 2^32 all the way, so nothing depends on the machine's rounding.
 */
export function seededRandom(seed: number): Random {
  let state = (seed + 0x9e3779b9) | 0;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 0x100000000;
  };
}

/** Frozen like `seededRandom`: the order in which it draws is part of the replay. */
export function shuffled<Item>(items: readonly Item[], random: Random): Item[] {
  const result = [...items];
  for (let left = result.length; left > 1; ) {
    const picked = pickIndex(random, left);
    left -= 1;
    const last = result[left]!;
    result[left] = result[picked]!;
    result[picked] = last;
  }
  return result;
}

/** One of the options, each as likely as its weight; all alike without weights. */
export function weightedChoice<Option>(
  options: readonly Option[],
  weights: readonly number[] = [],
  random: Random = Math.random,
): Option {
  if (options.length === 0) throw new RangeError('options must be non-empty');
  if (weights.length === 0) return options[pickIndex(random, options.length)]!;
  if (weights.length !== options.length) {
    throw new RangeError('weights must be empty or match length of options');
  }
  let rest = random() * weights.reduce((sum, weight) => sum + weight, 0);
  const found = weights.findIndex((weight) => {
    rest -= weight;
    return rest <= 0;
  });
  return options[found < 0 ? options.length - 1 : found]!;
}
