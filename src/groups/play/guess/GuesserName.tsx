import { usePlayerName } from '../../../profile/PlayerName';
import { ellipsize } from '../../../ui/text';

/** Who was faster. */
export function GuesserName({ playerId, longest }: { readonly playerId: string; readonly longest: number }) {
  return <b>{ellipsize(usePlayerName(playerId), longest)}</b>;
}
