import { firstValueFrom } from 'rxjs';
import { BackendError } from '../backend/BackendError';
import type { GameModel } from '../data/games/GameModel';
import { turnOutcomeTexts } from '../data/games/TurnOutcome';
import type { GameType } from '../records/GameData';
import { isEmptyPlayer, type PlayerRecord } from '../records/PlayerRecord';
import { GamesService } from '../registry/contracts/GamesService';
import { Players } from '../registry/contracts/Players';
import { WordService } from '../registry/contracts/WordService';
import { service } from '../registry/services';
import { Bloc } from '../state/Bloc';
import { delayMilliseconds, inTime } from '../state/waits';
import { type LoadedTurn, loadTurn } from './loadTurn';

/** What follows the versus screen. */
export type GameOpeningState =
  | { readonly type: 'loading' }
  | LoadedTurn
  /** Loading has failed; another attempt may help. */
  | { readonly type: 'failed' }
  /** The game can't be opened. */
  | { readonly type: 'closed'; readonly reason: string };

type GameOpeningEvent = { readonly type: 'StartEvent' } | { readonly type: 'SkipReplayEvent' };

/** Milliseconds for which the versus screen shows at least before a turn opens. */
const versusTime = 2500;
/** Milliseconds until the player is told that loading has failed. */
const openingTimeout = 15_000;

type FoundGame = { readonly game: GameModel; readonly isNewGame: boolean } | { readonly reason: string };

/** Determines which screen a game needs next and loads its data while the versus screen shows. */
abstract class GameOpeningBloc extends Bloc<GameOpeningEvent, GameOpeningState> {
  private game: GameModel | undefined;

  constructor() {
    super({ type: 'loading' });
    queueMicrotask(() => this.add({ type: 'StartEvent' }));
  }

  /** Returns the game to open, or the reason why there is none. */
  protected abstract findGame(): Promise<FoundGame>;

  protected async handle(event: GameOpeningEvent): Promise<void> {
    // While a page is being built, any new state makes React build it again.
    if (this.state.type !== 'loading') this.emit({ type: 'loading' });
    if (event.type === 'SkipReplayEvent') await this.skipReplay();
    else await this.start();
  }

  protected override onError(error: unknown, event: GameOpeningEvent): void {
    super.onError(error, event);
    this.emit({ type: 'failed' });
  }

  private async start(): Promise<void> {
    const found = await this.findGame();
    if ('reason' in found) return this.emit({ type: 'closed', reason: found.reason });
    this.game = found.game;
    await this.open(found.game, found.isNewGame);
  }

  private async open(game: GameModel, isNewGame = false): Promise<void> {
    const hold = delayMilliseconds(versusTime);
    // It may end this turn: what the player would draw now could not be sent any more.
    if (!(await inTime(openingTimeout, Promise.allSettled([game.latestMove]))))
      return this.emit({ type: 'closed', reason: turnOutcomeTexts.failed });
    // Not awaited: the choice of words waits for them and tries again.
    if (game.myCanvasState === 'draw') service(WordService).loaded().catch(console.error);
    const turn = await loadTurn(game, isNewGame);
    if (turn.type !== 'wait') await hold;
    this.emit(turn);
  }

  private async skipReplay(): Promise<void> {
    if (!this.game) return;
    const outcome = (await inTime(openingTimeout, service(GamesService).handBackTurn(this.game))) ?? 'failed';
    if (outcome === 'failed') return this.emit({ type: 'failed' });
    if (outcome === 'gone' || outcome === 'blocked' || outcome === 'outdated') {
      return this.emit({ type: 'closed', reason: turnOutcomeTexts[outcome] });
    }
    await this.open(this.game);
  }
}

/** Opens an existing game. */
export class LoadGameBloc extends GameOpeningBloc {
  constructor(readonly picked: GameModel) {
    super();
  }

  protected async findGame(): Promise<FoundGame> {
    const { game, closedBecause = game ? undefined : 'gone' } = this.picked;
    if (closedBecause) return { reason: turnOutcomeTexts[closedBecause] };
    return { game: this.picked, isNewGame: false };
  }
}

/** Opens the game with a chosen opponent, or a new one. */
export class CreateGameBloc extends GameOpeningBloc {
  readonly opponent: PlayerRecord;

  constructor(
    opponent: PlayerRecord,
    readonly source: GameType,
  ) {
    super();
    const known = service(Players).cachedPlayer(opponent.user.id);
    this.opponent = isEmptyPlayer(known) ? opponent : known;
  }

  protected async findGame(): Promise<FoundGame> {
    const { opponent, source } = this;
    const games = service(GamesService);
    const opponentId = opponent.user.id;
    if (isEmptyPlayer(opponent)) return { reason: 'This player could not be found.' };
    // An invitation can open this screen before the games are loaded.
    if (!(await inTime(openingTimeout, firstValueFrom(games.gameList))))
      throw new BackendError('unavailable', 'The games could not be loaded in time');
    if (games.isBlockedOpponent(opponentId)) return { reason: turnOutcomeTexts.blocked };
    const game = games.findGame(opponentId);
    if (!game) return { game: games.newGameModel(opponentId, source), isNewGame: true };
    if (game.isGameArchivedByMe) void games.setGameArchived(game, false);
    return { game, isNewGame: false };
  }
}
