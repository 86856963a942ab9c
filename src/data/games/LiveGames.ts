import { type Observable, ReplaySubject } from 'rxjs';
import { nowMillis } from '../../backend/clock';
import type { TransactionOptions } from '../../backend/Documents';
import { Timestamp } from '../../backend/Timestamp';
import { documentPath } from '../../records/documentPath';
import { type GameData, type GameType, newGameData } from '../../records/GameData';
import { type GuessRecord, guessRecordToJson } from '../../records/GuessRecord';
import { sameRecord } from '../../records/sameRecord';
import type { GamesService } from '../../registry/contracts/GamesService';
import type { WriteAlongside } from '../../registry/contracts/InventoryService';
import { Disposer } from '../../state/Disposer';
import { day } from '../../state/durations';
import { succeeds } from '../succeeds';
import { GameModel, type WatchPlayer } from './GameModel';
import type { GamesRepository, Move } from './GamesRepository';
import { isGameIdle } from './isGameIdle';
import type { TurnOutcome } from './TurnOutcome';
import {
  canvasStateOf,
  drawingToGuess,
  finishedGuess,
  opponentIdOf,
  sentDrawing,
  watchedPlayback,
} from './turnRules';

export interface LiveGamesOptions {
  readonly playerId: string;
  readonly repository: GamesRepository;
  readonly watchPlayer: WatchPlayer;
  /** Called when a drawing has arrived for the player to guess. */
  readonly onDrawingReceived?: (gameId: string) => void;
}

/** Follows the player's games in the backend and stores the player's moves. */
export class LiveGames implements GamesService {
  private readonly resources = new Disposer();
  /** One model per game, for as long as the game exists. Includes new games that aren't stored yet. */
  private readonly models = new Map<string, GameModel>();
  private readonly lists = new ReplaySubject<readonly GameModel[]>(1);
  private readonly blocked = new Set<string>();
  private active: readonly GameModel[] = [];
  private loaded = false;

  readonly gameList: Observable<readonly GameModel[]> = this.lists.asObservable();

  constructor(private readonly options: LiveGamesOptions) {
    const onError = (error: unknown) => {
      console.error('The games cannot be followed', error);
      this.lists.error(error);
    };
    this.resources.add(options.repository.watchGames((games) => this.takeGames(games), onError));
  }

  close(): void {
    this.resources.dispose();
    this.lists.complete();
  }

  loadedGames(): readonly GameModel[] {
    return this.active;
  }

  findGame(playerId: string): GameModel | undefined {
    return this.active.find((model) => model.hasPlayer(playerId));
  }

  async cachedGame(gameId: string): Promise<GameModel | undefined> {
    const known = this.models.get(gameId);
    if (known) return known;
    try {
      const game = await this.options.repository.getGame(gameId);
      if (game?.status !== 'active') return undefined;
      return this.models.get(gameId) ?? this.addModel(game);
    } catch (error) {
      console.error(`Game ${gameId} cannot be read`, error);
      return undefined;
    }
  }

  newGameModel(opponentId: string, type: GameType): GameModel {
    // A player who goes back before the first drawing gets the same game again, with the same words to choose from.
    const begun = [...this.models.values()].find(
      ({ state, game, opponentId: other }) =>
        state.storage === 'memory' && other === opponentId && game?.type === type,
    );
    return begun ?? this.addModel(newGameData(this.options.playerId, opponentId, type), 'memory');
  }

  restoreGame(game: GameData): GameModel {
    return this.models.get(game.id) ?? this.addModel(game, 'memory');
  }

  recentOpponentIds(): string[] {
    const recently = nowMillis() - 5 * day;
    const isRecent = (model: GameModel) => Number(model.game!.updatedAt.toMillis() >= recently);
    const opponentIds = [...this.active]
      .sort((one, other) => isRecent(other) - isRecent(one) || other.game!.maxStreak - one.game!.maxStreak)
      .map((model) => model.opponentId);
    // Two phones may have started two games with the same opponent.
    return [...new Set(opponentIds)];
  }

  isBlockedOpponent(playerId: string): boolean {
    return this.blocked.has(playerId);
  }

  sendDrawingTurn(model: GameModel, drawingKey: string, signal?: AbortSignal): Promise<TurnOutcome> {
    const { playerId } = this.options;
    const move: Move = {
      apply: (game) => sentDrawing(game, playerId, drawingKey, Timestamp.now()),
      isDone: (game) => game.canvasData[playerId]?.currentDrawingKey === drawingKey,
    };
    return this.move(model, move, { signal });
  }

  saveGuessTurn(model: GameModel, record: GuessRecord, earn?: WriteAlongside): Promise<TurnOutcome> {
    const { playerId } = this.options;
    const { result, dkey } = record;
    const path = documentPath('drawings_v3/guess_records', dkey, playerId);
    return this.move(model, {
      apply: (game) =>
        result && drawingToGuess(game, playerId) === dkey
          ? finishedGuess(game, playerId, result.guessed, Timestamp.now())
          : undefined,
      isDone: async (_, transaction) => (await transaction.get(path)).data?.id === record.id,
      alongside: (transaction) => {
        transaction.set(path, guessRecordToJson(record));
        earn?.(transaction);
      },
    });
  }

  handBackTurn(model: GameModel, earn?: WriteAlongside): Promise<TurnOutcome> {
    const { playerId } = this.options;
    const move: Move = {
      apply: (game) => watchedPlayback(game, playerId, Timestamp.now()),
      alongside: earn,
    };
    return this.move(model, move, { attempts: 3 });
  }

  idleGames(): readonly GameModel[] {
    return this.active.filter((model) => isGameIdle(model));
  }

  setGameArchived(model: GameModel, archived: boolean): Promise<boolean> {
    return sorted(this.options.repository.setGamesArchived([model.id], archived));
  }

  archiveGames(models: readonly GameModel[]): Promise<boolean> {
    const ids = models.map(({ id }) => id);
    return sorted(this.options.repository.setGamesArchived(ids, true));
  }

  deleteGame(model: GameModel): Promise<boolean> {
    return sorted(this.options.repository.deleteGame(model.id));
  }

  setGameChatAllowed(model: GameModel, allowed: boolean): Promise<boolean> {
    return sorted(this.options.repository.setChatAllowed(model.id, allowed));
  }

  blockPlayer(model: GameModel): Promise<boolean> {
    return sorted(this.options.repository.blockGame(model.id));
  }

  private async move(model: GameModel, move: Move, options?: TransactionOptions): Promise<TurnOutcome> {
    const before = model.game;
    if (!before) return 'gone';
    if (model.state.storage === 'memory' && this.isBlockedOpponent(model.opponentId)) return 'blocked';
    const { repository } = this.options;
    const { outcome, game } =
      model.state.storage === 'memory'
        ? await repository.createGame(before, move, options)
        : await repository.moveGame(before.id, move, options);
    // Usually the list has updated the game already, maybe with the opponent's next move in it.
    if (game && model.game === before) model.update(game);
    return outcome;
  }

  private takeGames(games: readonly GameData[]): void {
    const { playerId } = this.options;
    const found = new Set<string>();
    const active: GameModel[] = [];
    for (const game of games) {
      found.add(game.id);
      const known = this.models.get(game.id) ?? this.newModelFor(game);
      const before = known?.game;
      const model = known ?? this.addModel(game);
      if (known && !(known.state.storage === 'store' && before && sameRecord(before, game)))
        known.update(game);
      if (game.status === 'blocked') this.blocked.add(model.opponentId);
      if (game.status !== 'active') continue;
      active.push(model);
      if (
        before ? receivedDrawing(before, game, model.opponentId) : this.loaded && awaitsGuess(game, playerId)
      ) {
        this.options.onDrawingReceived?.(game.id);
      }
    }
    for (const [id, model] of this.models) {
      if (found.has(id) || model.state.storage !== 'store') continue;
      this.models.delete(id);
      model.markGone();
    }
    this.active = active;
    this.loaded = true;
    this.lists.next(inListOrder(active));
  }

  /**
   * Returns the new game that was begun here with the same opponent. It becomes the stored one, which the opponent or
   * another phone of the player has started first.
   */
  private newModelFor(game: GameData): GameModel | undefined {
    const opponentId = opponentIdOf(game, this.options.playerId);
    const begun = [...this.models].find(
      ([, model]) => model.state.storage === 'memory' && model.opponentId === opponentId,
    );
    if (!begun || game.status !== 'active') return undefined;
    const [id, model] = begun;
    this.models.delete(id);
    this.models.set(game.id, model);
    return model;
  }

  private addModel(game: GameData, place: 'memory' | 'store' = 'store'): GameModel {
    const model = new GameModel(this.options.playerId, game, this.options.watchPlayer, place);
    this.models.set(game.id, model);
    return model;
  }
}

const sorted = (write: Promise<void>) => succeeds(write, 'The games cannot be put in order');

const awaitsGuess = (game: GameData, playerId: string) => canvasStateOf(game, playerId) === 'guess';

function receivedDrawing(before: GameData, after: GameData, opponentId: string): boolean {
  const state = after.canvasData[opponentId]?.state;
  return state === 'guess' && before.canvasData[opponentId]?.state !== state;
}

/** Sorts by: my turn, their turn, archived with my turn, archived with their turn; the newest move first. */
function inListOrder(models: readonly GameModel[]): readonly GameModel[] {
  const rank = (model: GameModel) => Number(model.isGameArchivedByMe) * 2 + Number(!model.isMyTurn);
  return models
    .map((model) => ({ model, rank: rank(model) }))
    .sort(
      (one, other) => one.rank - other.rank || other.model.game!.updatedAt.compare(one.model.game!.updatedAt),
    )
    .map(({ model }) => model);
}
