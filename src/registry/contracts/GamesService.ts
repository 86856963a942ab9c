import type { Observable } from 'rxjs';
import type { GameModel } from '../../data/games/GameModel';
import type { TurnOutcome } from '../../data/games/TurnOutcome';
import type { GameData, GameType } from '../../records/GameData';
import type { GuessRecord } from '../../records/GuessRecord';
import { serviceKey } from '../Registry';
import type { WriteAlongside } from './InventoryService';

/** The signed-in player's games. */
export interface GamesService {
  /**
   * Emits the current list as soon as the games are known, then every change. Games where it's the player's turn come
   * first, then the opponent's turns, then archived ones in the same order; each group has its newest move first.
   */
  readonly gameList: Observable<readonly GameModel[]>;
  loadedGames(): readonly GameModel[];
  /** Returns the game with this opponent, if there is one. */
  findGame(playerId: string): GameModel | undefined;
  /** Returns the game, which is fetched if it isn't loaded yet. Returns undefined if it can't be played. */
  cachedGame(gameId: string): Promise<GameModel | undefined>;
  /** Returns a new game in memory. Sending its first drawing stores it. */
  newGameModel(opponentId: string, type: GameType): GameModel;
  /** Returns a new game that was created before a restart of the app and is not stored yet. */
  restoreGame(game: GameData): GameModel;
  /** Returns the opponents: those of the last five days first, and among them those with the best streaks. */
  recentOpponentIds(): string[];
  isBlockedOpponent(playerId: string): boolean;

  /** Sends a stored drawing to the opponent. May be repeated after 'failed'. The signal cancels it. */
  sendDrawingTurn(model: GameModel, drawingKey: string, signal?: AbortSignal): Promise<TurnOutcome>;
  /**
   * Ends a guess of the opponent's drawing: stores its record, updates the game and adds what `earn` writes, all or
   * nothing. May be repeated with the same record after 'failed'. `earn` runs before each attempt that can succeed.
   */
  saveGuessTurn(model: GameModel, record: GuessRecord, earn?: WriteAlongside): Promise<TurnOutcome>;
  /** Ends the playback of the opponent's guess, with `earn` as above. */
  handBackTurn(model: GameModel, earn?: WriteAlongside): Promise<TurnOutcome>;

  /** Returns games that have waited for the opponent long enough to be archived. */
  idleGames(): readonly GameModel[];
  /** Archives the game for this player alone, or brings it back. */
  setGameArchived(model: GameModel, archived: boolean): Promise<boolean>;
  /** Archives all of these games, or none. */
  archiveGames(models: readonly GameModel[]): Promise<boolean>;
  /** Ends the game for both players. */
  deleteGame(model: GameModel): Promise<boolean>;
  /** Sets whether the signed-in player takes part in the game's chat. */
  setGameChatAllowed(model: GameModel, allowed: boolean): Promise<boolean>;
  /** Ends the game for both players, who won't be matched again. */
  blockPlayer(model: GameModel): Promise<boolean>;
}
export const GamesService = serviceKey<GamesService>('GamesService');
