import type { Group } from '../../records/groups/Group';
import {
  emptyGroupGuessData,
  type GroupGuessData,
  type GroupSlot,
  type SlotGuessData,
} from '../../records/groups/GroupSlot';
import { type CanvasTurn, drawnBy, emptied, isUp, isUsedUp } from './canvasRules';

/** Everything that decides the result when a member solves a drawing or gives up. */
export interface GuessScene {
  readonly playerId: string;
  readonly drawingId: string;
  readonly group: Pick<Group, 'memberIds' | 'currentStreak'>;
  readonly slot: GroupSlot;
  readonly guesses: SlotGuessData;
  /** The player's previous attempts. */
  readonly own: GroupGuessData | undefined;
}

/**
 * `giveUpsBefore` is the player's number of give-ups before this one, so that one sent twice or from two phones
 * counts once.
 */
export type GuessAttempt =
  { readonly isSolved: true } | { readonly isSolved: false; readonly giveUpsBefore: number };

export interface GroupGuessResult {
  /** True for the first right answer, which wins points and the next turn. */
  readonly firstGuess: boolean;
  /** True if this give-up was the last one that the drawing allows, and has emptied the canvas. */
  readonly attemptsUsedUp: boolean;
  /** Number of players who have given up on the drawing, including this one. */
  readonly giveUps: number;
  /** Points won by the right answer, or lost by giving up. */
  readonly points: number;
  /** The group's streak after this attempt. */
  readonly streak: number;
}

/** Changes made by an attempt. Missing parts stay as they are. */
export interface GuessStep {
  readonly result: GroupGuessResult;
  readonly own?: GroupGuessData;
  readonly guesses?: SlotGuessData;
  readonly turn?: CanvasTurn;
}

/** Rounds up. */
const halfOf = (points: number): number => Math.round(points / 2);

/** Returns the number of give-ups that end a drawing. */
export const giveUpLimit = (memberCount: number): number => Math.min(Math.ceil(memberCount / 2), 10);

/** Returns the points that the first right answer wins, or that giving up costs. */
export function groupGuessPoints(
  { giveupPlayers, wordPoints }: Pick<SlotGuessData, 'giveupPlayers' | 'wordPoints'>,
  isSolved: boolean,
): number {
  return isSolved ? wordPoints + giveupPlayers.length * halfOf(wordPoints) : halfOf(wordPoints);
}

/**
 * Returns the artist's points for the first right answer. Give-ups don't raise them: in large groups the worst drawings
 * would win the race.
 */
export const artistShare = ({ wordPoints }: Pick<SlotGuessData, 'wordPoints'>): number => halfOf(wordPoints);

export const newGroupGuessData = (groupId: string, slotId: string): GroupGuessData => ({
  ...emptyGroupGuessData,
  groupId,
  slotId,
});

const withPlayer = (ids: readonly string[], playerId: string) => [...new Set([...ids, playerId])];

/** True while the drawing is up and unsolved. Only then can points, the turn and the streak change. */
const isOpen = ({ slot, drawingId, guesses }: GuessScene): boolean =>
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
  // The player has solved the drawing on another phone in the meantime.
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
