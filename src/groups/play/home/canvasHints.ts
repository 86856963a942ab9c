import { nowMillis } from '../../../backend/clock';
import { drawingLifetime, turnOf } from '../../../data/groups/canvasRules';
import { giveUpLimit } from '../../../data/groups/guessRules';
import type { Group } from '../../../records/groups/Group';
import type { GroupSlot, SlotGuessData } from '../../../records/groups/GroupSlot';
import type { CanvasStatus } from './canvasStatus';

export interface CanvasHint {
  readonly text: string;
  /** The streak is in danger. */
  readonly isUrgent?: boolean;
}

const minute = 60_000;
const hour = 60 * minute;

const timeLeft = (slot: GroupSlot, now: number): number => turnOf(slot) + drawingLifetime - now;

/** How long a drawing can still be won; "" in the last minute. */
export function timeLeftText(slot: GroupSlot, now = nowMillis()): string {
  const left = timeLeft(slot, now);
  const hours = Math.floor(left / hour);
  if (hours >= 1) return `${hours} ${hours === 1 ? 'hr' : 'hrs'}`;
  const minutes = Math.floor(left / minute);
  return minutes < 1 ? '' : `${minutes} min`;
}

interface HintFacts {
  readonly slot: GroupSlot;
  readonly status: CanvasStatus;
  readonly group: Pick<Group, 'name' | 'memberIds'>;
  readonly isMember: boolean;
  /** Of whoever has the canvas; "" until it is known. */
  readonly name: string;
  readonly guesses: SlotGuessData;
  readonly now?: number;
}

/** The line on a canvas that says what it waits for. */
export function canvasHint(facts: HintFacts): CanvasHint {
  const { status, group, name } = facts;
  if (status === 'sent') return { text: `You sent this drawing to ${group.name}!` };
  if (status === 'draw') return { text: 'Canvas is available for you to draw' };
  if (status === 'sending') return { text: 'Sending' };
  if (status === 'wait') return { text: name && `Wait for ${name} to finish drawing` };
  return guessHint(facts);
}

function guessHint({ slot, group, isMember, guesses, now = nowMillis() }: HintFacts): CanvasHint {
  const giveUps = guesses.giveupPlayers.length;
  if (isMember && timeLeft(slot, now) < hour) {
    return { text: 'Expiring soon! Guess & save the streak', isUrgent: true };
  }
  if (isMember && giveUps >= giveUpLimit(group.memberIds.length) - 1) {
    return { text: '1 wrong guess away from streak break!', isUrgent: true };
  }
  return isMember && giveUps > 0
    ? { text: `${giveUps} got it wrong. Stakes are high now!` }
    : { text: 'Guess fast to earn points' };
}
