/** Returns whether a finger, a pen or the main button of a mouse was put down. The hand easily presses its pen's button, too. */
export const isPress = ({ button, pointerType }: PointerEvent): boolean =>
  button === 0 || (button === 2 && pointerType === 'pen');
