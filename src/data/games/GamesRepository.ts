import { BackendError } from '../../backend/BackendError';
import {
  arrayRemove,
  arrayUnion,
  type Documents,
  type Transaction,
  type TransactionOptions,
} from '../../backend/Documents';
import { documentPath } from '../../records/documentPath';
import { type GameData, gameDataToJson } from '../../records/GameData';
import { gameListShape } from '../../records/GameList';
import { where } from '../../records/where';
import type { Release } from '../../state/Disposer';
import { type Collection, openCollection } from '../openCollection';
import { writeEach } from '../writeEach';
import { gameChanges } from './gameChanges';
import { outcomeOfRefusal, type TurnOutcome } from './TurnOutcome';

const gameListPath = (playerId: string) => documentPath('users/games', playerId, 'gameList');

/** Result of a move. */
interface Moved {
  readonly outcome: TurnOutcome;
  /** The game after the move, if the move was stored. */
  readonly game?: GameData;
}

export interface Move {
  /** Returns the game after the move; undefined if the move isn't possible in this state. */
  apply(stored: GameData): GameData | undefined;
  /** Returns true if this move is stored already: its response was lost, and the phone has sent it again. */
  isDone?(stored: GameData, transaction: Transaction): boolean | Promise<boolean>;
  /** Adds writes that must be stored together with the move or not at all. */
  readonly alongside?: ((transaction: Transaction) => void) | undefined;
}

/** Reads and writes the player's games in the backend. */
export class GamesRepository {
  private readonly games: Collection<'games_v1'>;

  constructor(
    private readonly documents: Documents,
    private readonly playerId: string,
  ) {
    this.games = openCollection(documents, 'games_v1');
  }

  getGame(gameId: string): Promise<GameData | undefined> {
    return this.games.get(gameId);
  }

  /** Watches all games of the player. */
  watchGames(onGames: (games: GameData[]) => void, onError: (error: unknown) => void): Release {
    const mine = where('games_v1', 'players', 'array-contains', this.playerId);
    return this.games.watchQuery({ where: [mine] }, onGames, onError);
  }

  /** Makes a move in a stored game, if its stored state allows that. */
  moveGame(gameId: string, move: Move, options?: TransactionOptions): Promise<Moved> {
    return this.run(async (transaction) => {
      const stored = this.games.read(await transaction.get(this.games.document(gameId)));
      return stored ? this.moveStored(transaction, stored, move) : { outcome: 'gone' };
    }, options);
  }

  /** Stores a new game together with its first move. */
  createGame(game: GameData, move: Move, options?: TransactionOptions): Promise<Moved> {
    return this.run(async (transaction) => {
      const stored = this.games.read(await transaction.get(this.games.document(game.id)));
      if (stored) return this.moveStored(transaction, stored, move);
      const moved = move.apply(game);
      if (!moved) return { outcome: 'movedOn' };
      const lists = moved.players.map(gameListPath);
      // Everybody who starts a game with one of the players changes these lists. If the transaction had to find them
      // unchanged, a stranger could make it fail again and again. Only a missing one must not be created twice.
      const found = await Promise.all(
        lists.map(async (path) => {
          const known = await this.documents.get(path);
          return known.exists ? known : transaction.get(path);
        }),
      );
      transaction.set(this.games.document(game.id), gameDataToJson(moved));
      lists.forEach((list, at) => {
        if (found[at]?.exists) transaction.update(list, { gameIds: arrayUnion(game.id) });
        else transaction.set(list, gameListShape.write({ gameIds: [game.id] }));
      });
      return { outcome: 'stored', game: moved };
    }, options);
  }

  /** Archives games for this player only. Leaves `updatedAt` alone, which tells when the last move was made. */
  async setGamesArchived(gameIds: readonly string[], archived: boolean): Promise<void> {
    const archiveGameSettings = { [this.playerId]: archived };
    try {
      await writeEach(this.documents, gameIds, (batch, gameId) => {
        batch.update(this.games.document(gameId), { gameSettings: { archiveGameSettings } });
      });
    } catch (error) {
      if (!(error instanceof BackendError && error.code === 'not-found')) throw error;
      // An opponent has just deleted one of them, so those in the same request weren't stored either.
      if (gameIds.length > 1) await Promise.all(gameIds.map((id) => this.setGamesArchived([id], archived)));
    }
  }

  /** Turns the game's chat on or off for this player. */
  setChatAllowed(gameId: string, allowed: boolean): Promise<void> {
    return this.games.update(gameId, { gameSettings: { chatMuteSettings: { [this.playerId]: allowed } } });
  }

  /**
   * Ends the game for both players and turns its chat off for this one. Neither can start a new game with the other.
   */
  blockGame(gameId: string): Promise<void> {
    return this.games.update(gameId, {
      status: 'blocked',
      gameSettings: { chatMuteSettings: { [this.playerId]: false } },
    });
  }

  /** Deletes the game for both players. */
  deleteGame(gameId: string): Promise<void> {
    return this.documents
      .batch()
      .delete(this.games.document(gameId))
      .update(gameListPath(this.playerId), { gameIds: arrayRemove(gameId) })
      .commit();
  }

  private async moveStored(transaction: Transaction, stored: GameData, move: Move): Promise<Moved> {
    if (stored.status !== 'active') return { outcome: stored.status === 'blocked' ? 'blocked' : 'gone' };
    if (await move.isDone?.(stored, transaction)) return { outcome: 'stored', game: stored };
    const moved = move.apply(stored);
    if (!moved) return { outcome: 'movedOn' };
    transaction.update(this.games.document(stored.id), gameChanges(stored, moved));
    move.alongside?.(transaction);
    return { outcome: 'stored', game: moved };
  }

  private async run(
    action: (transaction: Transaction) => Promise<Moved>,
    options?: TransactionOptions,
  ): Promise<Moved> {
    try {
      return await this.documents.transaction(action, options);
    } catch (error) {
      console.error('A move could not be stored', error);
      return { outcome: outcomeOfRefusal(error) };
    }
  }
}
