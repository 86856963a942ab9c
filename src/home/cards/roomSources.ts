import { combineLatest, defer, distinctUntilChanged, from, map, type Observable, of, switchMap } from 'rxjs';
import { Timestamp } from '../../backend/Timestamp';
import { firstEventLevel, isFinished, isLive } from '../../data/events/eventRules';
import { isDrawing, mayClaim } from '../../data/groups/canvasRules';
import { isBelowGroupLimit, joiningLevel } from '../../data/groups/groupLimits';
import { type Group, isGroupArchivedFor } from '../../records/groups/Group';
import type { GroupSlot } from '../../records/groups/GroupSlot';
import { EventsService } from '../../registry/contracts/EventsService';
import { GroupFinder } from '../../registry/contracts/GroupFinder';
import { GroupPlayService } from '../../registry/contracts/GroupPlayService';
import { GroupsService } from '../../registry/contracts/GroupsService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { PlayerRestriction } from '../../registry/contracts/PlayerRestriction';
import { type RoomName, Rooms } from '../../registry/contracts/Rooms';
import { service } from '../../registry/services';
import { whenStill } from '../../state/waits';
import type { CardSource } from './cardSources';
import type { HomeCardPiles } from './orderHomeCards';

/** An event that is nearly over is no fun to begin. */
const leastTime = 30 * 60_000;
/** Each group that is looked into is one more live query. */
const mostGroups = 3;
/** Who is in so many public groups needs no other. */
const manyPublicGroups = 5;

/** Services of a room arrive once home stands still, and only for players who may enter it. */
function inRoom(
  room: RoomName,
  level: number,
  follow: (level: number) => Observable<HomeCardPiles>,
): CardSource {
  return () =>
    service(OwnPlayer).currentPlayers.pipe(
      map(({ user }) => user.level ?? 0),
      distinctUntilChanged(),
      switchMap((own) => {
        if (own < level) return of({});
        const opened = whenStill().then(() => service(Rooms).open(room));
        return from(opened).pipe(switchMap(() => follow(own)));
      }),
    );
}

export const eventCards: CardSource = inRoom('events', firstEventLevel, () =>
  service(EventsService).entries.pipe(
    map((entries) => {
      const now = Timestamp.now();
      const entry = entries.find(
        (entry) =>
          isLive(entry.event, now) &&
          !isFinished(entry) &&
          entry.event.type !== 'unknown' &&
          entry.event.end.toMillis() - now.toMillis() >= leastTime,
      );
      const cards = entry ? [{ kind: 'scrawlixEventCard', entry } as const] : [];
      return entry?.isStarted ? { startedEvent: cards, newEvent: [] } : { newEvent: cards, startedEvent: [] };
    }),
  ),
);

const byStreak = (one: Group, other: Group) => other.currentStreak - one.currentStreak;

export const groupCards: CardSource = inRoom('groups', joiningLevel, (level) =>
  service(GroupsService).playerGroups.pipe(
    switchMap((groups) => {
      const { playerId } = service(OwnPlayer);
      const played = groups.filter((group) => !isGroupArchivedFor(group, playerId)).sort(byStreak);
      return combineLatest([groupWithTurn(played.slice(0, mostGroups)), suggestedGroups(groups, level)]).pipe(
        map(([turn, suggested]) => ({
          ...suggested,
          groupTurn: turn ? [{ kind: 'yourTurnGroup', group: turn } as const] : [],
        })),
      );
    }),
  ),
);

/** Groups to join and to discover, for players who may be in more. */
function suggestedGroups(own: readonly Group[], level: number): Observable<HomeCardPiles> {
  const finder = service(GroupFinder);
  const publicGroups = own.filter(({ type }) => type === 'public').length;
  const found = defer(() => {
    void finder
      .refreshRecommendedGroups()
      .catch((error) => console.warn('No group can be recommended', error));
    return finder.recommendedGroups;
  });
  return combineLatest([found, service(PlayerRestriction).restrictions]).pipe(
    map(([groups, isRestricted]) => {
      const joinable = groups.find(({ minLevelToJoin }) => (minLevelToJoin ?? 0) <= level);
      const mayDiscover = !isRestricted && isBelowGroupLimit('public', level, own);
      return {
        discoverGroup: mayDiscover ? [{ kind: 'discoverGroup' } as const] : [],
        group:
          joinable && !isRestricted && publicGroups < manyPublicGroups
            ? [{ kind: 'recommendedGroup', group: joinable } as const]
            : [],
      };
    }),
  );
}

const hasTurn = (slot: GroupSlot, playerId: string) =>
  mayClaim(slot) || isDrawing(slot, playerId) || (slot.state === 'guess' && slot.turn !== playerId);

function groupWithTurn(groups: readonly Group[]): Observable<Group | undefined> {
  const { playerId } = service(OwnPlayer);
  if (groups.length === 0) return of(undefined);
  return combineLatest(
    groups.map((group) =>
      service(GroupPlayService)
        .slotsStream(group.id)
        .pipe(map((slots) => slots.some((slot) => hasTurn(slot, playerId)))),
    ),
  ).pipe(map((turns) => groups[turns.indexOf(true)]));
}
