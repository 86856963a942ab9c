import type { GameModel } from '../../data/games/GameModel';
import { serviceKey } from '../Registry';

/** What a player can do about a game and its opponent: mute, block, report, delete. Cards of players lead there. */
export interface GameOptions {
  showGameOptions(game: GameModel): Promise<void>;
}
export const GameOptions = serviceKey<GameOptions>('GameOptions');
