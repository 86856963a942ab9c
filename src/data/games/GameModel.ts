import {
  BehaviorSubject,
  catchError,
  defaultIfEmpty,
  distinctUntilChanged,
  EMPTY,
  firstValueFrom,
  ignoreElements,
  map,
  merge,
  type Observable,
  share,
  switchMap,
  tap,
} from 'rxjs';
import type { CanvasState } from '../../records/CanvasData';
import type { GameData } from '../../records/GameData';
import {
  emptyPlayerRecord,
  isEmptyPlayer,
  type PlayerRecord,
  playerDisplayName,
} from '../../records/PlayerRecord';
import { canvasStateOf, isTurnOf, opponentIdOf } from './turnRules';

export interface GameState {
  /** Missing while an opponent is still being looked for. */
  readonly game: GameData | undefined;
  readonly players: Readonly<Record<string, PlayerRecord>>;
  /** A game begins in memory and is stored with its first drawing. Deleted games are gone. */
  readonly storage: 'memory' | 'store' | 'gone';
}

/** A player's record and every change of it; the empty record for a player who doesn't exist. */
export type WatchPlayer = (playerId: string) => Observable<PlayerRecord>;

/**
 * One game as the signed-in player sees it. There is one model per game: the list and every open page share it
 * and see each change. Read it with `useBloc(model, () => model.isMyTurn)`.
 */
export class GameModel {
  private readonly states: BehaviorSubject<GameState>;

  /** The latest state first, then every change. The records of the players are kept fresh meanwhile. */
  readonly changes: Observable<GameState>;

  constructor(
    /** The signed-in player. */
    readonly playerId: string,
    game: GameData | undefined,
    private readonly watchPlayer: WatchPlayer,
    storage: GameState['storage'] = game ? 'store' : 'memory',
  ) {
    this.states = new BehaviorSubject<GameState>({ game, players: {}, storage });
    const freshPlayers = this.states.pipe(
      // A random match gets its opponent later.
      map(({ game }) => game?.players ?? []),
      distinctUntilChanged((one, other) => one.join() === other.join()),
      switchMap((ids) => merge(...ids.map((id) => this.playerStream(id)))),
      tap((player) => this.takePlayers([player])),
      ignoreElements(),
      share(),
    );
    this.changes = merge(this.states.pipe(distinctUntilChanged()), freshPlayers);
  }

  get state(): GameState {
    return this.states.value;
  }

  get game(): GameData | undefined {
    return this.state.game;
  }

  /** "" for a game that has none yet. */
  get id(): string {
    return this.game?.id ?? '';
  }

  /** "" when there is none. */
  get opponentId(): string {
    return opponentIdOf(this.game, this.playerId);
  }

  get isMyTurn(): boolean {
    return isTurnOf(this.game, this.playerId);
  }

  /** The screen that the player must see next. */
  get myCanvasState(): CanvasState {
    return canvasStateOf(this.game, this.playerId);
  }

  get isGameArchivedByMe(): boolean {
    return this.game?.gameSettingsData.gameArchiveSettings?.[this.playerId] === true;
  }

  get isGameChatAllowed(): boolean {
    return this.game?.gameSettingsData.chatMuteSettings[this.playerId] ?? true;
  }

  get opponentPlayer(): PlayerRecord | undefined {
    return this.state.players[this.opponentId];
  }

  get opponentName(): string {
    const opponent = this.opponentPlayer;
    return opponent ? playerDisplayName(opponent) : 'Player';
  }

  /** Why nobody can make a move here any more, as far as is known. */
  get closedBecause(): 'gone' | 'blocked' | undefined {
    if (this.state.storage === 'gone') return 'gone';
    return this.game?.status === 'blocked' ? 'blocked' : undefined;
  }

  hasPlayer(playerId: string): boolean {
    return this.game?.players.includes(playerId) ?? false;
  }

  /** Reads both players, for a game that isn't on screen. A player without a record stays unknown. */
  async loadPlayers(): Promise<void> {
    const ids = this.game?.players ?? [];
    const reads = ids.map((id) =>
      firstValueFrom(this.playerStream(id).pipe(defaultIfEmpty(emptyPlayerRecord))),
    );
    this.takePlayers(await Promise.all(reads));
  }

  /** What the game service hears from the backend. */
  update(game: GameData, storage: GameState['storage'] = 'store'): void {
    this.states.next({ ...this.state, game, storage });
  }

  markGone(): void {
    this.states.next({ ...this.state, storage: 'gone' });
  }

  private playerStream(playerId: string): Observable<PlayerRecord> {
    return this.watchPlayer(playerId).pipe(
      catchError((error) => {
        console.error(`Player ${playerId} cannot be followed`, error);
        return EMPTY;
      }),
    );
  }

  private takePlayers(found: readonly PlayerRecord[]): void {
    const { players } = this.state;
    const news = found.filter((player) => !isEmptyPlayer(player) && players[player.user.id] !== player);
    if (news.length === 0) return;
    const fresh = Object.fromEntries(news.map((player) => [player.user.id, player]));
    this.states.next({ ...this.state, players: { ...players, ...fresh } });
  }
}
