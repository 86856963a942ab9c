/** Coins for watching a video in the shop. */
export const freeCoins = 20;
