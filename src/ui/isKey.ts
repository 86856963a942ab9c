/** The code of keys that only choose among suggested words, as in Japanese. In Safari, `isComposing` is false for them. */
const composing = 229;

/** Returns whether this key was pressed, and meant for the game. */
export const isKey = (event: Pick<KeyboardEvent, 'key' | 'keyCode'>, key: string): boolean =>
  event.key === key && event.keyCode !== composing;
