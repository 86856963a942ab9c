import { pluralize } from '../../ui/text';

/** Returns how a player is named in a sentence: "You", or the name. */
export type NameOf = (playerId: string) => string;

/** Returns how many players like a drawing, as this player reads it. */
export function likesText(likes: Readonly<Record<string, string>> = {}, playerId: string): string {
  const count = Object.keys(likes).length;
  if (!(playerId in likes)) return `${count} ${pluralize('Like', count)}`;
  return count === 1 ? 'You liked' : `You & ${count - 1} liked`;
}

/** The player who liked it last comes first. */
export function likedDrawingText(senderId: string, players: readonly string[], nameOf: NameOf): string {
  const others = players.filter((id) => id !== senderId);
  if (others.length === 0) return `${nameOf(senderId)} liked this drawing`;
  const more = others.length === 1 ? nameOf(others[0]!) : others.length;
  return `${nameOf(senderId)} & ${more} liked this drawing`;
}

export function raceText(winners: readonly string[], nameOf: NameOf, playerId: string): string {
  const shown = winners.includes(playerId) ? playerId : (winners[0] ?? '');
  const name = shown && nameOf(shown);
  if (!name) return 'Weekly Race has concluded!';
  const others = winners.length > 1 ? `+${winners.length - 1}` : '';
  return `Weekly Race has concluded! ${name}${others} won the #1 position`;
}
