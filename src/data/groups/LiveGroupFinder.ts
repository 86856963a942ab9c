import {
  combineLatest,
  filter,
  firstValueFrom,
  map,
  type Observable,
  pairwise,
  ReplaySubject,
  type Subscription,
} from 'rxjs';
import type { Functions } from '../../backend/Backend';
import type { WriteMap } from '../../backend/Documents';
import { readList } from '../../records/fields';
import { type Group, groupShape } from '../../records/groups/Group';
import type { GroupFinder } from '../../registry/contracts/GroupFinder';
import type { GroupsService } from '../../registry/contracts/GroupsService';
import type { PlayerFriends } from '../../registry/contracts/PlayerFriends';
import { callForFields } from '../callables/callForFields';

export interface LiveGroupFinderOptions {
  readonly functions: Functions;
  readonly groups: Pick<GroupsService, 'playerGroups' | 'cachedPlayerGroups'>;
  readonly friends: Pick<PlayerFriends, 'facebookFriendIds'>;
}

const without = (found: readonly Group[], own: readonly Group[]): readonly Group[] =>
  found.filter(({ id }) => !own.some((group) => group.id === id));

export class LiveGroupFinder implements GroupFinder {
  private readonly lists = new ReplaySubject<readonly Group[]>(1);
  private isLoaded = false;
  private readonly departures: Subscription;
  readonly recommendedGroups: Observable<readonly Group[]>;

  constructor(private readonly options: LiveGroupFinderOptions) {
    // Removes groups from the list as soon as the player has joined them.
    this.recommendedGroups = combineLatest([this.lists, options.groups.playerGroups]).pipe(
      map(([found, own]) => without(found, own)),
    );
    // Reloads the list when the player has left a group, since that group may be recommended again.
    this.departures = options.groups.playerGroups
      .pipe(
        pairwise(),
        filter(([before, now]) => without(before, now).length > 0),
      )
      .subscribe(() => {
        this.refreshRecommendedGroups().catch((error) =>
          console.error('The recommended groups could not be refreshed', error),
        );
      });
  }

  close(): void {
    this.departures.unsubscribe();
    this.lists.complete();
  }

  async refreshRecommendedGroups(): Promise<void> {
    const fbFriends = await firstValueFrom(this.options.friends.facebookFriendIds);
    const request = { excludedGroups: [], count: 25, fbFriends: [...fbFriends] };
    const found = await this.ask('recommendedGroups', request);
    // After a failure the last list stays. If there is none, pages stop waiting for it.
    if (!found && this.isLoaded) return;
    this.isLoaded = true;
    this.lists.next(found ?? []);
  }

  async searchGroups(name: string): Promise<readonly Group[]> {
    const found = await this.ask('onSearchGroups', { name, limit: 10 });
    if (!found) throw new Error('The search for groups failed');
    return without(found, await this.options.groups.cachedPlayerGroups());
  }

  private async ask(name: string, request: WriteMap) {
    const answer = await callForFields(this.options.functions, name, request);
    return answer?.success === true ? readList(answer, 'data').map(groupShape.read) : undefined;
  }
}
