import { BehaviorSubject, distinctUntilChanged, type Observable, tap } from 'rxjs';
import type { CanvasState } from '../../records/CanvasData';
import { eitherTurn, type GameData } from '../../records/GameData';
import { isEmptyPlayer, type PlayerRecord, playerDisplayName } from '../../records/PlayerRecord';
import { canvasStateOf, isTurnOf, opponentIdOf } from './turnRules';

export interface GameState {
  /** Missing while an opponent is still being looked for. */
  readonly game: GameData | undefined;
  readonly players: Readonly<Record<string, PlayerRecord>>;
  /** A game begins in memory and is stored with its first drawing. Deleted games are gone. */
  readonly storage: 'memory' | 'store' | 'gone';
}

export type FetchPlayer = (playerId: string) => Promise<PlayerRecord>;

/**
 * One game as the signed-in player sees it. There is one model per game: the list and every open page share it
 * and see each change. Read it with `useBloc(model, () => model.isMyTurn)`.
 */
export class GameModel {
  private readonly states: BehaviorSubject<GameState>;
  private playersLoad: Promise<void> | undefined;

  /** The latest state first, then every change. Who listens also gets to know the players. */
  readonly changes: Observable<GameState>;

  constructor(
    /** The signed-in player. */
    readonly playerId: string,
    game: GameData | undefined,
    private readonly fetchPlayer: FetchPlayer,
    storage: GameState['storage'] = game ? 'store' : 'memory',
  ) {
    this.states = new BehaviorSubject<GameState>({ game, players: {}, storage });
    this.changes = this.states.pipe(
      distinctUntilChanged(),
      tap({ subscribe: () => void this.loadPlayers() }),
    );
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

  get isEitherTurn(): boolean {
    return this.game?.turn === eitherTurn;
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

  /** Reads both players once; a player without a record stays unknown. */
  loadPlayers(): Promise<void> {
    this.playersLoad ??= this.readPlayers();
    return this.playersLoad;
  }

  /** What the game service hears from the backend. */
  update(game: GameData, storage: GameState['storage'] = 'store'): void {
    const morePlayers = game.players.some((id) => !this.game?.players.includes(id));
    this.states.next({ ...this.state, game, storage });
    if (!morePlayers || !this.playersLoad) return;
    this.playersLoad = this.readPlayers();
  }

  markGone(): void {
    this.states.next({ ...this.state, storage: 'gone' });
  }

  private async readPlayers(): Promise<void> {
    const ids = this.game?.players ?? [];
    const found = await Promise.all(ids.map((id) => this.fetchPlayer(id)));
    const known = found.filter((player) => !isEmptyPlayer(player));
    if (known.length === 0) return;
    const players = Object.fromEntries(known.map((player) => [player.user.id, player]));
    this.states.next({ ...this.state, players: { ...this.state.players, ...players } });
  }
}
