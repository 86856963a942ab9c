/** Returns the streak of a two-player game after a guess. Used by backend and screens. */
export const streakAfter = (streak: number, guessed: boolean): number => (guessed ? streak + 1 : 0);
