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
  /** Undefined while the game is looking for an opponent. */
  readonly game: GameData | undefined;
  readonly players: Readonly<Record<string, PlayerRecord>>;
  /** `memory`: new, and stored only with its first drawing. `gone`: deleted. */
  readonly storage: 'memory' | 'store' | 'gone';
}

/** Emits a player's record and all its changes; the empty record if there is no such player. */
export type WatchPlayer = (playerId: string) => Observable<PlayerRecord>;

/**
 * A game from the signed-in player's view. There is one model per game, shared by the list and all open pages. Use it
 * with `useBloc(model, () => model.isMyTurn)`.
 */
export class GameModel {
  private readonly states: BehaviorSubject<GameState>;

  /** Settles when the move that was last sent from here is answered. */
  latestMove: Promise<unknown> | undefined;

  /** Emits the current state and all changes. The players' records are kept up to date while this has subscribers. */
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
      // Random matches get their opponent later.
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

  /** "" while there is no game yet. */
  get id(): string {
    return this.game?.id ?? '';
  }

  /** "" if there is none. */
  get opponentId(): string {
    return opponentIdOf(this.game, this.playerId);
  }

  get isMyTurn(): boolean {
    return isTurnOf(this.game, this.playerId);
  }

  /** The next screen for the player. */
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

  /** Why no more moves are possible; undefined while they are. */
  get closedBecause(): 'gone' | 'blocked' | undefined {
    if (this.state.storage === 'gone') return 'gone';
    return this.game?.status === 'blocked' ? 'blocked' : undefined;
  }

  hasPlayer(playerId: string): boolean {
    return this.game?.players.includes(playerId) ?? false;
  }

  /** Loads the records of both players for a game that isn't on screen. */
  async loadPlayers(): Promise<void> {
    const ids = this.game?.players ?? [];
    const reads = ids.map((id) =>
      firstValueFrom(this.playerStream(id).pipe(defaultIfEmpty(emptyPlayerRecord))),
    );
    this.takePlayers(await Promise.all(reads));
  }

  /** Remembers a move that is being sent, which may end the player's turn. */
  noteMove<Outcome>(sent: Promise<Outcome>): Promise<Outcome> {
    this.latestMove = sent;
    return sent;
  }

  /** Called by the game service with the game's stored state. */
  update(game: GameData): void {
    this.states.next({ ...this.state, game, storage: 'store' });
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
