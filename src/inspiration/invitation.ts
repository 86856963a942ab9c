/** Text that the owl says at the start of a drawing to players who haven't traced yet. */
export interface Invitation {
  /** Delay in milliseconds. */
  readonly delay: number;
  readonly text: string;
}

const help = 'Hey! I can help you\ndraw better';

/** From this number of drawings on, the invitation shows once more and then never again. */
export const lastInvitation = 15;

/** `drawings` is the number that the player has sent so far. */
export function invitationAfter(drawings: number): Invitation | undefined {
  if (drawings === 1) return { delay: 3000, text: help };
  if (drawings === 2) return { delay: 5000, text: 'Tap on me for\nsome inspiration!' };
  if (drawings === 4) return { delay: 5000, text: 'Want to draw\nbetter? Tap on me!' };
  return drawings === 10 || drawings >= lastInvitation ? { delay: 5000, text: help } : undefined;
}
