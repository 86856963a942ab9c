import type { Group } from '../../records/groups/Group';
import {
  emptyGroupGuessData,
  type GroupGuessData,
  type GroupSlot,
  type SlotGuessData,
} from '../../records/groups/GroupSlot';
import { type CanvasTurn, drawnBy, emptied, isUp, isUsedUp } from './canvasRules';

/** What somebody finds when they solve a drawing of their group or give up on it. */
export interface GuessScene {
  readonly playerId: string;
  readonly drawingId: string;
  readonly group: Pick<Group, 'memberIds' | 'currentStreak'>;
  readonly slot: GroupSlot;
  readonly guesses: SlotGuessData;
  /** The player's own tries. */
  readonly own: GroupGuessData | undefined;
}

/** A give-up names the tries before it: it is asked for only once, on however many phones. */
export type GuessAttempt =
  { readonly isSolved: true } | { readonly isSolved: false; readonly giveUpsBefore: number };

export interface GroupGuessResult {
  /** The first right answer: it brings points and the next turn. */
  readonly firstGuess: boolean;
  /** This give-up has emptied the canvas. */
  readonly attemptsUsedUp: boolean;
  /** Players who have given up on the drawing, this one included. */
  readonly giveUps: number;
  /** Won, or lost by a give-up. */
  readonly points: number;
  /** The group's streak with this answer. */
  readonly streak: number;
}

/** What changes; what is missing stays as it is. */
export interface GuessStep {
  readonly result: GroupGuessResult;
  readonly own?: GroupGuessData;
  readonly guesses?: SlotGuessData;
  readonly turn?: CanvasTurn;
}

/** Halves go up. */
export const halfOf = (points: number): number => Math.round(points / 2);

/** So many give-ups use a drawing up. */
export const giveUpLimit = (memberCount: number): number => Math.min(Math.ceil(memberCount / 2), 10);

/** What the first right answer earns, or what giving up costs. */
export function groupGuessPoints(
  { giveupPlayers, wordPoints }: Pick<SlotGuessData, 'giveupPlayers' | 'wordPoints'>,
  isSolved: boolean,
): number {
  return isSolved ? wordPoints + giveupPlayers.length * halfOf(wordPoints) : halfOf(wordPoints);
}

/** What the artist gets of the points that the first right answer earned. */
export const artistShare = (guesses: Pick<SlotGuessData, 'giveupPlayers' | 'wordPoints'>): number =>
  halfOf(groupGuessPoints(guesses, true));

export const newGroupGuessData = (groupId: string, slotId: string): GroupGuessData => ({
  ...emptyGroupGuessData,
  groupId,
  slotId,
});

const withPlayer = (ids: readonly string[], playerId: string) => [...new Set([...ids, playerId])];

/** Points, turns and streaks are at stake only as long as the drawing is up and nobody has solved it. */
export const isOpen = ({ slot, drawingId, guesses }: GuessScene): boolean =>
  isUp(slot, drawingId) && guesses.firstGuess === '';

export function guessStep(scene: GuessScene, attempt: GuessAttempt): GuessStep {
  const { slot, own = newGroupGuessData(slot.groupId, slot.id) } = scene;
  return attempt.isSolved ? solve(scene, own) : giveUp(scene, own, attempt.giveUpsBefore);
}

function solve(scene: GuessScene, own: GroupGuessData): GuessStep {
  const { playerId, slot, guesses, group } = scene;
  const isRepeated = guesses.guessedPlayers.includes(playerId);
  const firstGuess = isRepeated ? guesses.firstGuess === playerId : isOpen(scene);
  const points = firstGuess ? groupGuessPoints(guesses, true) : 0;
  const result = {
    firstGuess,
    attemptsUsedUp: false,
    giveUps: guesses.giveupPlayers.length,
    points,
    streak: group.currentStreak + Number(firstGuess && !isRepeated),
  };
  if (isRepeated) return { result };
  return {
    result,
    own: { ...own, guessed: true, rewardPoints: own.rewardPoints + points },
    guesses: {
      ...guesses,
      guessedPlayers: withPlayer(guesses.guessedPlayers, playerId),
      firstGuess: firstGuess ? playerId : guesses.firstGuess,
      lastGuessBy: playerId,
    },
    ...(firstGuess && { turn: isUsedUp(slot) ? emptied(slot) : drawnBy(playerId) }),
  };
}

function giveUp(scene: GuessScene, own: GroupGuessData, giveUpsBefore: number): GuessStep {
  const { playerId, slot, guesses, group } = scene;
  // Solved on another phone meanwhile.
  if (guesses.guessedPlayers.includes(playerId)) return solve(scene, own);
  const streak = group.currentStreak;
  if (!isOpen(scene) || own.giveupCount !== giveUpsBefore) {
    const giveUps = guesses.giveupPlayers.length;
    return { result: { firstGuess: false, attemptsUsedUp: false, giveUps, points: 0, streak } };
  }
  const giveupPlayers = withPlayer(guesses.giveupPlayers, playerId);
  const attemptsUsedUp = giveupPlayers.length >= giveUpLimit(group.memberIds.length);
  const points = groupGuessPoints(guesses, false);
  return {
    result: {
      firstGuess: false,
      attemptsUsedUp,
      giveUps: giveupPlayers.length,
      points,
      streak: attemptsUsedUp ? 0 : streak,
    },
    own: { ...own, giveupCount: giveUpsBefore + 1, rewardPoints: own.rewardPoints + points },
    guesses: { ...guesses, giveupPlayers, lastGuessBy: playerId },
    ...(attemptsUsedUp && { turn: emptied(slot) }),
  };
}
