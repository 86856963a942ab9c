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
import { gameChanges } from './gameChanges';
import { outcomeOfRefusal, type TurnOutcome } from './TurnOutcome';

const gameListPath = (playerId: string) => documentPath('users/games', playerId, 'gameList');

/** Where a move found its game and what it made of it. */
interface Moved {
  readonly outcome: TurnOutcome;
  /** The game after the move, when it was stored. */
  readonly game?: GameData;
}

export interface Move {
  /** The game after the move; undefined when the game doesn't wait for it. */
  apply(stored: GameData): GameData | undefined;
  /** True when this very move is stored already: its answer was lost on the way and it was sent again. */
  isDone?(stored: GameData, transaction: Transaction): boolean | Promise<boolean>;
  /** Writes that belong to the move: they are stored with it or not at all. */
  alongside?(transaction: Transaction): void;
}

/** The games in the backend, as one player may use them. */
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

  /** Every game of the player. */
  watchGames(onGames: (games: GameData[]) => void, onError: (error: unknown) => void): Release {
    const mine = where('games_v1', 'players', 'array-contains', this.playerId);
    return this.games.watchQuery({ where: [mine] }, onGames, onError);
  }

  /** Makes a move in a stored game, if it still stands as the move needs it. */
  moveGame(gameId: string, move: Move, options?: TransactionOptions): Promise<Moved> {
    return this.run(async (transaction) => {
      const stored = this.games.read(await transaction.get(this.games.document(gameId)));
      return stored ? this.moveStored(transaction, stored, move) : { outcome: 'gone' };
    }, options);
  }

  /** Stores a game that exists in memory only, with its first move made. */
  createGame(game: GameData, move: Move, options?: TransactionOptions): Promise<Moved> {
    return this.run(async (transaction) => {
      const stored = this.games.read(await transaction.get(this.games.document(game.id)));
      if (stored) return this.moveStored(transaction, stored, move);
      const moved = move.apply(game);
      if (!moved) return { outcome: 'movedOn' };
      const lists = moved.players.map(gameListPath);
      const found = await Promise.all(lists.map((path) => transaction.get(path)));
      transaction.set(this.games.document(game.id), gameDataToJson(moved));
      lists.forEach((list, at) => {
        if (found[at]?.exists) transaction.update(list, { gameIds: arrayUnion(game.id) });
        else transaction.set(list, gameListShape.write({ gameIds: [game.id] }));
      });
      return { outcome: 'stored', game: moved };
    }, options);
  }

  /** For this player alone; leaves the times of the last moves as they are. */
  setGamesArchived(gameIds: readonly string[], archived: boolean): Promise<void> {
    const batch = this.documents.batch();
    for (const gameId of gameIds) {
      const archiveGameSettings = { [this.playerId]: archived };
      batch.update(this.games.document(gameId), { gameSettings: { archiveGameSettings } });
    }
    return batch.commit();
  }

  /** Whether this player takes part in the game's chat. */
  setChatAllowed(gameId: string, allowed: boolean): Promise<void> {
    return this.games.update(gameId, { gameSettings: { chatMuteSettings: { [this.playerId]: allowed } } });
  }

  /** Closes the game for both, and for this player its chat; neither can start anew with the other. */
  blockGame(gameId: string): Promise<void> {
    return this.games.update(gameId, {
      status: 'blocked',
      gameSettings: { chatMuteSettings: { [this.playerId]: false } },
    });
  }

  /** Ends the game for both players. */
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
