import type { Observable } from 'rxjs';
import type { GameModel } from '../../data/games/GameModel';
import type { TurnOutcome } from '../../data/games/TurnOutcome';
import type { GameData, GameType } from '../../records/GameData';
import type { GuessRecord } from '../../records/GuessRecord';
import { serviceKey } from '../Registry';

/** The signed-in player's games. */
export interface GamesService {
  /**
   * The latest list first; nothing until the games are known. My turns, their turns, then the archived ones in
   * the same way, the newest move first.
   */
  readonly gameList: Observable<readonly GameModel[]>;
  loadedGames(): readonly GameModel[];
  /** The game with this opponent, if there is one. */
  findGame(playerId: string): GameModel | undefined;
  /** The game of this id, read when it is not known yet; undefined when it can't be played. */
  cachedGame(gameId: string): Promise<GameModel | undefined>;
  /** A new game in memory. Its first drawing stores it. */
  newGameModel(opponentId: string, type: GameType): GameModel;
  /** The same one in another run of the game. */
  restoreGame(game: GameData): GameModel;
  /** Opponents of the last five days first, the best streaks first. */
  recentOpponentIds(): string[];
  isBlockedOpponent(playerId: string): boolean;

  /** Hands a stored drawing over. The same drawing may be sent again after `failed`. The signal takes it back. */
  sendDrawingTurn(model: GameModel, drawingKey: string, signal?: AbortSignal): Promise<TurnOutcome>;
  /**
   * Ends a guess of the opponent's drawing: stores its record and moves the game on, both or neither.
   * The same record may be saved again after `failed`.
   */
  saveGuessTurn(model: GameModel, record: GuessRecord): Promise<TurnOutcome>;
  /** Ends the playback of the opponent's guess. `onSending` runs when the game waits for it and it is on its way. */
  handBackTurn(model: GameModel, onSending?: () => void): Promise<TurnOutcome>;

  /** Games that have waited so long for the opponent that they may be put aside. */
  idleGames(): readonly GameModel[];
  /** Puts the game aside for this player alone, or takes it back. */
  setGameArchived(model: GameModel, archived: boolean): Promise<boolean>;
  /** Puts all of them aside, or none. */
  archiveGames(models: readonly GameModel[]): Promise<boolean>;
  /** Ends the game for both players. */
  deleteGame(model: GameModel): Promise<boolean>;
  /** Whether the signed-in player takes part in the game's chat. */
  setGameChatAllowed(model: GameModel, allowed: boolean): Promise<boolean>;
  /** Ends the game for both; the two don't meet again. */
  blockPlayer(model: GameModel): Promise<boolean>;
}
export const GamesService = serviceKey<GamesService>('GamesService');
