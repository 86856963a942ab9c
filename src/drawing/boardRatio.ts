/** Width of every board divided by its height. */
export const boardRatio = 0.963;
