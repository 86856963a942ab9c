/** Returns the streak of a two-player game after a guess. Used by backend and screens. */
export const streakAfter = (streak: number, guessed: boolean): number => (guessed ? streak + 1 : 0);

/** Returns the warning in the question before a player gives up. */
export const giveUpWarning = (streak: number): string =>
  streak > 0
    ? 'If you give up, you will lose your streak!'
    : 'If you give up, you will miss the coins for this word!';
