import type { Functions } from '../../backend/Backend';
import type { PlayerRecord } from '../../records/PlayerRecord';
import type { PlayerFriends } from '../../registry/contracts/PlayerFriends';
import type { Players } from '../../registry/contracts/Players';
import { PlayerCallables, playerOfEntry } from '../callables/PlayerCallables';

/** Loads the friends once, when the player signs in. */
export class FacebookFriends implements PlayerFriends {
  private readonly callables: PlayerCallables;
  private readonly friendIds: Promise<readonly string[]>;
  private readonly friends: Promise<readonly PlayerRecord[]>;

  constructor(
    functions: Functions,
    private readonly players: Players,
    fetchIds: () => Promise<readonly string[]>,
  ) {
    this.callables = new PlayerCallables(functions);
    this.friendIds = fetchIds().catch((error) => {
      console.error('The Facebook friends cannot be read', error);
      return [];
    });
    this.friends = this.friendIds.then((ids) => this.loadFriends(ids));
  }

  facebookFriendIds(): Promise<readonly string[]> {
    return this.friendIds;
  }

  async facebookFriendPlayers(): Promise<readonly PlayerRecord[]> {
    return (await this.friends).map((player) => this.players.cachedPlayer(player.user.id));
  }

  private async loadFriends(ids: readonly string[]): Promise<readonly PlayerRecord[]> {
    if (ids.length === 0) return [];
    try {
      const entries = await this.callables.fbFriends(ids);
      const players = entries.filter((entry) => entry.fbId !== undefined).map(playerOfEntry);
      this.players.cachePlayers(players);
      return players;
    } catch (error) {
      console.error('The Facebook friends who play cannot be read', error);
      return [];
    }
  }
}
