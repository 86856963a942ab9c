import { FtueStep } from '../../../../registry/contracts/FtueProgressService';

/** Steps that explain a group's home to new players, in this order, one per visit. */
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
  readonly isFull: boolean;
  /** Number of drawings and guesses that the player has made in this group. */
  readonly moves: number;
  /** True if the player has points in a current race. */
  readonly isRacing: boolean;
  /** True if the avatar of a member with unseen drawings in Spotlight is on the page. */
  readonly hasNewSpotlight: boolean;
  /** True while somebody draws on the canvas in the middle. */
  readonly mustWait: boolean;
}

const fewMoves = 2;

export function nextCoachStep({
  done,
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
  return steps.find((step) => isDue[step] && !done.includes(coachSteps[step]));
}
