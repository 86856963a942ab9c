/**
 * Returns the milestone at which to ask the player: the latest one that the next drawing reaches, unless it was asked
 * at already. `asked` is the last milestone at which the player was asked, or 0.
 */
export function dueMilestone(
  milestones: readonly number[],
  drawings: number,
  asked: number,
): number | undefined {
  const reached = milestones.findLast((milestone) => milestone <= drawings + 1);
  return reached !== undefined && reached > asked ? reached : undefined;
}
