import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { service } from '../registry/services';

const palette = ['#FF78C7', '#A489FF', '#EBB965', '#99D47C', '#68C7FF', '#FF8787', '#5AD0A2'] as const;

/** Returns a hash of the text: always the same for one text, and different for most others. */
export function numberOf(text: string): number {
  let hash = 2166136261;
  for (const char of text) hash = Math.imul(hash ^ char.charCodeAt(0), 16777619);
  return (hash ^ (hash >>> 15)) >>> 0;
}

/** Returns a player's colour, the same on all phones. Without an id, the signed-in player's. */
export function playerColor(playerId: string = currentUserId()): string {
  return palette[numberOf(playerId) % palette.length]!;
}

function currentUserId(): string {
  return service(OwnPlayer).playerId;
}
