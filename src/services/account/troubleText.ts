import type { LoadingStageUpdate } from '../../registry/contracts/AppLoadingService';

/** Returns what to tell a player who has to wait for the backend; undefined while all goes well. */
export function troubleText({ retrying, isLate }: LoadingStageUpdate): string | undefined {
  if (retrying) return "Can't reach the game. Trying again ...";
  return isLate ? 'Still trying to reach the game ...' : undefined;
}
