import { giveUpLimit } from '../../../data/groups/guessRules';
import type { Group } from '../../../records/groups/Group';
import type { SlotGuessData } from '../../../records/groups/GroupSlot';
import { hour, minute } from '../../../state/durations';
import { pluralize } from '../../../ui/text';
import type { CanvasStatus } from './canvasStatus';

export interface CanvasHint {
  readonly text: string;
  /** A name after `text`. The sentence continues with `rest`. */
  readonly name?: string;
  readonly rest?: string;
  /** True if the group is about to lose its streak. */
  readonly isUrgent?: boolean;
}

/**
 * Returns the remaining time for guessing as text, or an empty text in the last minute. `left` is in milliseconds.
 */
export function timeLeftText(left: number): string {
  const hours = Math.floor(left / hour);
  if (hours >= 1) return `${hours} ${pluralize('hr', hours)}`;
  const minutes = Math.floor(left / minute);
  return minutes < 1 ? '' : `${minutes} min`;
}

/** True if the group should be warned that the time for guessing is nearly over. */
export const isExpiring = (left: number): boolean => left < hour;

interface HintFacts {
  readonly status: CanvasStatus;
  readonly group: Pick<Group, 'name' | 'memberIds'>;
  readonly isMember: boolean;
  /** Name of the player whose turn it is on this canvas. Empty until it is loaded. */
  readonly name: string;
  readonly guesses: SlotGuessData;
  /** True if the time for guessing is nearly over. */
  readonly isLate: boolean;
}

/** Returns the line at a canvas's lower edge that says what it is waiting for. */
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
