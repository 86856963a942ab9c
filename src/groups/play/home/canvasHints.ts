import { giveUpLimit } from '../../../data/groups/guessRules';
import type { Group } from '../../../records/groups/Group';
import type { SlotGuessData } from '../../../records/groups/GroupSlot';
import type { CanvasStatus } from './canvasStatus';

export interface CanvasHint {
  readonly text: string;
  /** A name in the middle of the sentence, which goes on with `rest`. */
  readonly name?: string;
  readonly rest?: string;
  /** The streak is in danger. */
  readonly isUrgent?: boolean;
}

const minute = 60_000;
const hour = 60 * minute;

/** How long a drawing can still be won, given in milliseconds; "" in the last minute. */
export function timeLeftText(left: number): string {
  const hours = Math.floor(left / hour);
  if (hours >= 1) return `${hours} ${hours === 1 ? 'hr' : 'hrs'}`;
  const minutes = Math.floor(left / minute);
  return minutes < 1 ? '' : `${minutes} min`;
}

/** So much is left when the group is warned. */
export const isExpiring = (left: number): boolean => left < hour;

interface HintFacts {
  readonly status: CanvasStatus;
  readonly group: Pick<Group, 'name' | 'memberIds'>;
  readonly isMember: boolean;
  /** Of whoever has the canvas; "" until it is known. */
  readonly name: string;
  readonly guesses: SlotGuessData;
  /** Its time is nearly over. */
  readonly isLate: boolean;
}

/** The line on a canvas that says what it waits for. */
export function canvasHint(facts: HintFacts): CanvasHint {
  const { status, group, name } = facts;
  if (status === 'sent') return { text: 'You sent this drawing to ', name: group.name, rest: '!' };
  if (status === 'draw') return { text: 'Canvas is available for you to draw' };
  if (status === 'sending') return { text: 'Sending' };
  if (status === 'wait')
    return name ? { text: 'Wait for ', name, rest: ' to\u00a0finish\u00a0drawing' } : { text: '' };
  return guessHint(facts);
}

function guessHint({ group, isMember, guesses, isLate }: HintFacts): CanvasHint {
  const giveUps = guesses.giveupPlayers.length;
  if (isMember && isLate) {
    return { text: 'Expiring soon! Guess & save the streak', isUrgent: true };
  }
  if (isMember && giveUps >= giveUpLimit(group.memberIds.length) - 1) {
    return { text: '1 wrong guess away from streak break!', isUrgent: true };
  }
  return isMember && giveUps > 0
    ? { text: `${giveUps} got it wrong. Stakes are high now!` }
    : { text: 'Guess fast to earn points' };
}
