import { FtueStep } from '../../../../registry/contracts/FtueProgressService';

/** What newcomers are told in the home of their first group, in this order; one thing a visit. */
export const coachSteps = {
  lobby: FtueStep.groupLobbyFtue,
  canvas: FtueStep.groupCanvasFtue,
  invite: FtueStep.groupInviteFriendsFtue,
  race: FtueStep.groupWeeklyRaceFtue,
  spotlight: FtueStep.spotlightFriendFtue,
} as const;
export type CoachStep = keyof typeof coachSteps;

export interface CoachFacts {
  readonly done: readonly FtueStep[];
  readonly isMember: boolean;
  readonly isFull: boolean;
  /** What the player has drawn and guessed here. */
  readonly moves: number;
  /** There is a race, and the player has points in it. */
  readonly isRacing: boolean;
  /** Somebody in sight has drawings in Spotlight that are new to the player. */
  readonly hasNewSpotlight: boolean;
}

const fewMoves = 2;

export function nextCoachStep({
  done,
  isMember,
  isFull,
  moves,
  isRacing,
  hasNewSpotlight,
}: CoachFacts): CoachStep | undefined {
  const isDue: Readonly<Record<CoachStep, boolean>> = {
    lobby: true,
    canvas: true,
    invite: !isFull && moves > fewMoves,
    race: isRacing,
    spotlight: hasNewSpotlight,
  };
  const steps = Object.keys(coachSteps) as CoachStep[];
  return isMember ? steps.find((step) => isDue[step] && !done.includes(coachSteps[step])) : undefined;
}
