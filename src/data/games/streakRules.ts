/** What a guess makes of the streak of a game of two. The backend and every screen ask here. */
export const streakAfter = (streak: number, guessed: boolean): number => (guessed ? streak + 1 : 0);

/** What the question before giving up says about it. */
export const streakWarning = 'If you give up, you will lose your streak!';
