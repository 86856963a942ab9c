import { firstValueFrom, merge, ReplaySubject, skip } from 'rxjs';
import type { Functions } from '../../backend/Backend';
import { isEmptyPlayer, type PlayerRecord } from '../../records/PlayerRecord';
import type { GamesService } from '../../registry/contracts/GamesService';
import type { OpponentListService } from '../../registry/contracts/OpponentListService';
import type { PlayerFriends } from '../../registry/contracts/PlayerFriends';
import type { PlayerRestriction } from '../../registry/contracts/PlayerRestriction';
import type { Players } from '../../registry/contracts/Players';
import { Disposer } from '../../state/Disposer';
import { minute } from '../../state/durations';
import { type FriendEntry, PlayerCallables, playerOfEntry } from '../callables/PlayerCallables';
import type { GameModel } from '../games/GameModel';

const wanted = 8;

export interface OpponentListNeeds {
  readonly functions: Functions;
  readonly players: Players;
  readonly friends: PlayerFriends;
  readonly restriction: PlayerRestriction;
  readonly games: Pick<GamesService, 'gameList' | 'loadedGames'>;
}

/** Recommends eight players with whom the signed-in player has no game yet. */
export class OpponentList implements OpponentListService {
  private readonly resources = new Disposer();
  private readonly callables: PlayerCallables;
  private readonly lists = new ReplaySubject<readonly PlayerRecord[]>(1);
  private players: readonly PlayerRecord[] = [];
  private isLoaded = false;
  private refreshBusy = false;
  /** Ids of the opponents since the game was started, including those of games that have ended. */
  private readonly met = new Set<string>();

  readonly recommendedPlayerList = this.lists.asObservable();

  constructor(private readonly needs: OpponentListNeeds) {
    const { functions, friends, restriction, games } = needs;
    this.callables = new PlayerCallables(functions);
    const refresh = () => void this.refreshRecommendedPlayers();
    const report = (error: unknown) =>
      console.error('The games cannot be followed to leave out opponents', error);
    const newFriends = friends.facebookFriendIds.pipe(skip(1));
    this.resources.add(
      merge(restriction.restrictions, newFriends).subscribe(() => void this.loadRecommendedPlayers()),
    );
    const follow = (list: readonly GameModel[]) => {
      for (const { opponentId } of list) this.met.add(opponentId);
      this.resources.after(1000, refresh);
    };
    this.resources.add(games.gameList.subscribe({ next: follow, error: report }));
    this.resources.every(5 * minute, refresh);
  }

  get recommendedPlayers(): readonly PlayerRecord[] | undefined {
    return this.isLoaded ? this.players : undefined;
  }

  close(): void {
    this.resources.dispose();
    this.lists.complete();
  }

  async loadRecommendedPlayers(): Promise<void> {
    try {
      if (this.needs.restriction.isRestricted) {
        this.publish(await firstValueFrom(this.needs.friends.facebookFriendPlayers));
        return;
      }
      const fbFriends = await firstValueFrom(this.needs.friends.facebookFriendIds);
      this.merge(await this.callables.recommendedFriends({ fbFriends, excludes: [], count: wanted }));
    } catch (error) {
      console.error('Nobody can be recommended', error);
      if (!this.isLoaded) this.publish([]);
    }
  }

  async refreshRecommendedPlayers(): Promise<void> {
    if (this.refreshBusy || this.resources.disposed) return;
    this.refreshBusy = true;
    try {
      const remaining = this.excludeRecentOpponents(this.players);
      const lost = remaining.length < this.players.length;
      this.players = remaining;
      if (this.needs.restriction.isRestricted) return;
      if (lost) this.publish(remaining);
      if (remaining.length >= wanted) return;
      const excludes = remaining.map((player) => player.user.id);
      this.merge(await this.callables.recommendedFriends({ excludes, count: wanted - remaining.length }));
    } catch (error) {
      console.error('The recommended players could not be refreshed', error);
    } finally {
      this.refreshBusy = false;
    }
  }

  /** Adds new players at the start of the list. Whoever was just left, or has left, comes last. */
  private merge(entries: readonly FriendEntry[]): void {
    if (this.resources.disposed || this.needs.restriction.isRestricted) return;
    if (entries.length === 0 && this.isLoaded) return;
    const found = entries.map(playerOfEntry);
    this.needs.players.cachePlayers(found);
    const listed = new Set(this.players.map((player) => player.user.id));
    const added = found.filter((player) => !isEmptyPlayer(player) && !listed.has(player.user.id));
    const players = this.excludeRecentOpponents([...added, ...this.players]);
    const isMet = ({ user }: PlayerRecord) => Number(this.met.has(user.id));
    this.publish(players.toSorted((one, other) => isMet(one) - isMet(other)));
  }

  private excludeRecentOpponents(players: readonly PlayerRecord[]): readonly PlayerRecord[] {
    const opponents = new Set(this.needs.games.loadedGames().map((game) => game.opponentId));
    return players.filter((player) => !isEmptyPlayer(player) && !opponents.has(player.user.id));
  }

  private publish(players: readonly PlayerRecord[]): void {
    if (this.resources.disposed) return;
    this.players = players;
    this.isLoaded = true;
    this.lists.next(players);
  }
}
