/**
 * The milestone to ask the player at: the latest that is reached with the drawing to come, unless they were asked
 * then. `asked` is the last one that they were asked at, 0 for none.
 */
export function dueMilestone(
  milestones: readonly number[],
  drawings: number,
  asked: number,
): number | undefined {
  const reached = milestones.findLast((milestone) => milestone <= drawings + 1);
  return reached !== undefined && reached > asked ? reached : undefined;
}
