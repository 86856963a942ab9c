/** Returns the streak of a two-player game after a guess. Used by backend and screens. */
export const streakAfter = (streak: number, guessed: boolean): number => (guessed ? streak + 1 : 0);

/** Shown in the question before a player gives up. */
export const streakWarning = 'If you give up, you will lose your streak!';
