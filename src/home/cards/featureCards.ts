import { combineLatest, distinctUntilChanged, map, type Observable, of, startWith, switchMap } from 'rxjs';
import { Timestamp } from '../../backend/Timestamp';
import { firstEventLevel, isFinished, isLive } from '../../data/events/eventRules';
import { isBelowGroupLimit, joiningLevel } from '../../data/groups/groupLimits';
import { type Group, isGroupArchivedFor } from '../../records/groups/Group';
import { EventsService } from '../../registry/contracts/EventsService';
import type { FeatureName } from '../../registry/contracts/FeatureLoader';
import { GroupFinder } from '../../registry/contracts/GroupFinder';
import { type GroupTurn, GroupTurns } from '../../registry/contracts/GroupTurns';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { PlayerRestriction } from '../../registry/contracts/PlayerRestriction';
import { service } from '../../registry/services';
import { minute } from '../../state/durations';
import { enterFeature } from '../enterFeature';
import type { CardSource } from './cardSources';
import type { HomeCardPiles } from './orderHomeCards';

/** Milliseconds that an event must still last to be suggested. */
const minTime = 30 * minute;
/** Players in this many public groups get no suggestions for further ones. */
const manyPublicGroups = 5;

/** Follows a feature's cards for players who have reached `level`. */
function fromLevel(
  level: number,
  feature: FeatureName,
  follow: (level: number) => Observable<HomeCardPiles>,
): CardSource {
  return () =>
    service(OwnPlayer).currentPlayers.pipe(
      map(({ user }) => user.level ?? 0),
      distinctUntilChanged(),
      switchMap((own) => (own < level ? of({}) : enterFeature(feature).pipe(switchMap(() => follow(own))))),
    );
}

export const eventCards: CardSource = fromLevel(firstEventLevel, 'events', () =>
  service(EventsService).entries.pipe(
    map((entries) => {
      const now = Timestamp.now();
      const entry = entries.find(
        (entry) =>
          isLive(entry.event, now) &&
          !isFinished(entry) &&
          entry.event.type !== 'unknown' &&
          entry.event.end.toMillis() - now.toMillis() >= minTime,
      );
      const cards = entry ? [{ kind: 'scrawlixEventCard', entry } as const] : [];
      return entry?.isStarted ? { startedEvent: cards, newEvent: [] } : { newEvent: cards, startedEvent: [] };
    }),
  ),
);

/** Cards for the player's turn in a group, for a recommended group and for finding more groups. */
export const groupCards: CardSource = fromLevel(joiningLevel, 'groups', (level) => {
  const finder = service(GroupFinder);
  void finder.refreshRecommendedGroups().catch((error) => console.warn('No group can be recommended', error));
  return combineLatest([
    service(GroupTurns).all,
    finder.recommendedGroups.pipe(startWith([])),
    service(PlayerRestriction).restrictions,
  ]).pipe(
    map(([turns, recommended, isRestricted]) => ({
      groupTurn: cardOf('yourTurnGroup', nextGroup(turns)),
      ...(!isRestricted && groupsToFind(turns, recommended, level)),
    })),
  );
});

const cardOf = (kind: 'yourTurnGroup' | 'recommendedGroup', group: Group | undefined) =>
  group ? [{ kind, group }] : [];

/** Of the groups in which it is the player's turn, returns the one with the longest streak. */
function nextGroup(turns: readonly GroupTurn[]): Group | undefined {
  const { playerId } = service(OwnPlayer);
  return turns
    .filter(({ group, turn }) => turn !== undefined && !isGroupArchivedFor(group, playerId))
    .map(({ group }) => group)
    .sort((one, other) => other.currentStreak - one.currentStreak)[0];
}

/** Returns cards only if the player may join more groups. */
function groupsToFind(turns: readonly GroupTurn[], recommended: readonly Group[], level: number) {
  const own = turns.map(({ group }) => group);
  const hasMany = own.filter(({ type }) => type === 'public').length >= manyPublicGroups;
  const joinable = recommended.find(({ minLevelToJoin }) => minLevelToJoin <= level);
  return {
    group: cardOf('recommendedGroup', hasMany ? undefined : joinable),
    discoverGroup: isBelowGroupLimit('public', level, own) ? [{ kind: 'discoverGroup' } as const] : [],
  };
}
