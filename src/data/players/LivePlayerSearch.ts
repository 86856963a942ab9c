import type { Functions } from '../../backend/Backend';
import { orderSearchResults, type PlayerRecord } from '../../records/PlayerRecord';
import type { GamesService } from '../../registry/contracts/GamesService';
import type { PlayerSearch } from '../../registry/contracts/PlayerSearch';
import { PlayerCallables, playerOfEntry } from '../callables/PlayerCallables';
import { NameSearch } from './NameSearch';
import { validateSearchText } from './userNames';

export class LivePlayerSearch implements PlayerSearch {
  private readonly callables: PlayerCallables;
  private readonly search = new NameSearch({
    find: (text) => this.findPlayers(text),
    validate: validateSearchText,
    failed: 'playerDoesNotExists',
  });

  readonly playerSearchResults = this.search.results;

  constructor(
    functions: Functions,
    private readonly ownId: string,
    /** A function, since the games service is registered after this one. */
    private readonly games: () => Pick<GamesService, 'isBlockedOpponent'>,
  ) {
    this.callables = new PlayerCallables(functions);
  }

  close(): void {
    this.search.close();
  }

  setPlayerSearchQuery(text: string): void {
    this.search.search(text);
  }

  clearPlayerSearchQuery(): void {
    this.search.search(undefined);
  }

  private async findPlayers(text: string): Promise<readonly PlayerRecord[]> {
    const entries = await this.callables.searchPlayers(text);
    const games = this.games();
    return entries
      .map(playerOfEntry)
      .filter(({ user }) => user.id !== this.ownId && !games.isBlockedOpponent(user.id))
      .sort(orderSearchResults);
  }
}
