/** What watching a video in the shop brings. */
export const freeCoins = 20;
