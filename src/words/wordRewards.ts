/** Coins for words of packs, by difficulty. */
export const coinRewards = { easy: 2, medium: 3, hard: 4 } as const;
export const pointRewards = { easy: 5, medium: 10, hard: 15 } as const;
