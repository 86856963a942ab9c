import { ellipsize } from '../../ui/text';

type Likes = Readonly<Record<string, string>>;

/** Returns who likes a drawing, as this player reads it. */
export function likesText(likes: Likes = {}, playerId: string, opponent: string): string {
  const count = Object.keys(likes).length;
  if (playerId in likes) return count === 1 ? 'You Liked' : `You & ${opponent} Liked`;
  return count === 1 ? `${opponent} Liked` : '0 Like';
}

/** Both players read this text, so it can't say "you". The player who likes the drawing comes first. */
export function gameLikeText(names: readonly string[]): string {
  const [liker = '', ...others] = names.map((name) => ellipsize(name, 14));
  if (others.length === 0) return `❤️ ${liker} liked this drawing`;
  return `❤️ ${liker} & ${others.length === 1 ? others[0] : others.length} liked this drawing`;
}
