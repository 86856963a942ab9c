import { PlayerService } from '../registry/contracts/PlayerService';
import { service } from '../registry/services';

const palette = ['#FF78C7', '#A489FF', '#EBB965', '#99D47C', '#68C7FF', '#FF8787', '#5AD0A2'] as const;
const colors = new Map<string, string>();

/** A player's colour: drawn by lot, and kept as long as the game runs. Without an id, the signed-in player's. */
export function playerColor(playerId: string = currentUserId()): string {
  let color = colors.get(playerId);
  if (!color) {
    color = palette[Math.floor(Math.random() * palette.length)]!;
    colors.set(playerId, color);
  }
  return color;
}

export function currentUserId(): string {
  return service(PlayerService).playerId;
}
