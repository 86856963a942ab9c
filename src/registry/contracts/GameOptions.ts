import type { GameModel } from '../../data/games/GameModel';
import { serviceKey } from '../Registry';

/** Shows what a player can do about a game and its opponent: mute, block, report, delete. */
export interface GameOptions {
  showGameOptions(game: GameModel): Promise<void>;
}
export const GameOptions = serviceKey<GameOptions>('GameOptions');
