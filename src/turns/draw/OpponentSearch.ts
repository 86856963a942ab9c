import type { GameModel } from '../../data/games/GameModel';
import { fetchGameDrawing } from '../../data/games/turnDrawings';
import type { GameDrawing } from '../../records/DrawingData';
import { GamesService } from '../../registry/contracts/GamesService';
import { MatchmakingService } from '../../registry/contracts/MatchmakingService';
import { service } from '../../registry/services';
import { Bloc } from '../../state/Bloc';

export type OpponentSearchState =
  | { readonly type: 'findOpponent' }
  | { readonly type: 'matchNotFound' }
  | { readonly type: 'matchFound'; readonly game: GameModel; readonly drawing: GameDrawing };

export type OpponentSearchEvent =
  { readonly type: 'MatchFoundEvent'; readonly gameId: string } | { readonly type: 'MatchWaitOverEvent' };

const matchWait = 5000;

/** Waits until the backend has matched the drawing with an opponent whose drawing the player can guess. */
export class OpponentSearch extends Bloc<OpponentSearchEvent, OpponentSearchState> {
  constructor(matchId: string) {
    super({ type: 'findOpponent' });
    const matches = service(MatchmakingService).watchMatch(matchId);
    const release = this.resources.add(
      matches.subscribe({
        next: (match) => {
          if (!match?.matched || !match.gameId) return;
          queueMicrotask(() => release());
          this.add({ type: 'MatchFoundEvent', gameId: match.gameId });
        },
        error: (error) => console.error('The search for an opponent cannot be followed', error),
      }),
    );
  }

  /** Starts the time after which the player is told that no opponent was found yet. */
  startWaiting(): void {
    this.resources.after(matchWait, () => this.add({ type: 'MatchWaitOverEvent' }));
  }

  protected handle(event: OpponentSearchEvent): void | Promise<void> {
    if (event.type === 'MatchFoundEvent') return this.meetOpponent(event.gameId);
    if (this.state.type === 'findOpponent') this.emit({ type: 'matchNotFound' });
  }

  protected override onError(error: unknown, event: OpponentSearchEvent): void {
    super.onError(error, event);
    // The new game is in the player's list and can be opened from there.
    this.emit({ type: 'matchNotFound' });
  }

  private async meetOpponent(gameId: string): Promise<void> {
    const game = await service(GamesService).cachedGame(gameId);
    if (!game) return this.emit({ type: 'matchNotFound' });
    const [drawing] = await Promise.all([fetchGameDrawing(game), game.loadPlayers()]);
    this.emit({ type: 'matchFound', game, drawing });
  }
}
