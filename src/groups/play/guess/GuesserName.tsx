import { usePlayerName } from '../../../profile/PlayerName';
import { ellipsize } from '../../../ui/text';

/** Name of the member who was faster. */
export function GuesserName({ playerId, longest }: { readonly playerId: string; readonly longest: number }) {
  return <b>{ellipsize(usePlayerName(playerId), longest)}</b>;
}
