/** Width of every drawing for a height of one. */
export const boardRatio = 0.963;
