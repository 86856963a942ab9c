import { combineLatest, debounceTime, distinctUntilChanged, firstValueFrom, map, timeout } from 'rxjs';
import { nowMillis } from '../backend/clock';
import type { GameModel } from '../data/games/GameModel';
import { cancelNotifications, scheduleNotifications } from '../device/localNotifications';
import { isBanned, isEmptyPlayer, isSuspended, playerDisplayName } from '../records/PlayerRecord';
import { Backend } from '../registry/contracts/Backend';
import { FeatureLoader } from '../registry/contracts/FeatureLoader';
import { GamesService } from '../registry/contracts/GamesService';
import { GroupGoals } from '../registry/contracts/GroupGoals';
import { GroupsService } from '../registry/contracts/GroupsService';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { Players } from '../registry/contracts/Players';
import { PreferenceStore } from '../registry/contracts/PreferenceStore';
import { service } from '../registry/services';
import { notificationPermission } from '../services/notifications/notificationPermission';
import { Disposer } from '../state/Disposer';
import { day } from '../state/durations';
import { planReminders, reminderTime } from './reminderTexts';

const reminderHours = [24, 72, 168, 336] as const;
const lastIndexKey = 'gn_last_index';
/** First level at which players can be in groups. */
const groupLevel = 2;
const maxGroups = 2;
/** Milliseconds. Groups whose last race ended longer ago are no longer active. */
const maxRacePause = 3 * day;
const racesTimeout = 5000;
/** Milliseconds in which changes of several games count as one. */
const debounceDelay = 2000;

/**
 * Schedules four reminders on the device to bring a player back. Schedules them again whenever the number of games
 * that wait for the player changes, or the permission to show notifications.
 */
export class Reminders {
  private readonly resources = new Disposer();
  private run = Promise.resolve();

  constructor() {
    const waiting = service(GamesService).gameList.pipe(
      map((games) => games.filter((game) => game.isMyTurn && !game.isGameArchivedByMe)),
      distinctUntilChanged((one, other) => one.length === other.length),
    );
    this.resources.add(
      // Nothing can be scheduled before the player allows notifications.
      combineLatest([waiting, notificationPermission().pipe(distinctUntilChanged())])
        .pipe(debounceTime(debounceDelay))
        .subscribe({ next: ([games]) => this.renew(games), error: () => this.renew([]) }),
    );
  }

  /** Cancels the reminders, so that the next player on this device doesn't get them. */
  close(): void {
    this.resources.dispose();
    this.run = this.run.then(cancelNotifications).catch(() => {});
  }

  /** Runs one after the other, so that no reminder of an older run is left. */
  private renew(waiting: readonly GameModel[]): void {
    this.run = this.run
      .then(() => this.schedule(waiting))
      .catch((error) => console.warn('The reminders could not be scheduled', error));
  }

  private async schedule(waiting: readonly GameModel[]): Promise<void> {
    if (this.resources.disposed || (await service(Backend).messages.permission()) !== 'granted') return;
    const player = await service(OwnPlayer).loadCurrentPlayer();
    await cancelNotifications();
    if (isBanned(player) || isSuspended(player)) return;

    const preferences = service(PreferenceStore);
    const [latest] = waiting;
    const opponent = latest && (await service(Players).fetchPlayer(latest.opponentId));
    const groupNames = (player.user.level ?? 0) < groupLevel ? [] : await groupsToPlayIn();
    const { messages, lastIndex } = planReminders({
      groupNames,
      lastIndex: preferences.prefGetInt(lastIndexKey),
      ...(opponent && !isEmptyPlayer(opponent) && { opponentName: playerDisplayName(opponent) }),
    });
    if (this.resources.disposed) return;
    await scheduleNotifications(
      messages.map((message, slot) => ({
        ...message,
        id: slot + 1,
        at: reminderTime(reminderHours[slot]!),
      })),
    );
    await preferences.prefSetInt(lastIndexKey, lastIndex);
  }
}

/** Returns the names of groups whose race is running, ended lately or hasn't started yet. */
async function groupsToPlayIn(): Promise<string[]> {
  const names: string[] = [];
  try {
    await service(FeatureLoader).open('groups');
    for (const { id, name } of await service(GroupsService).cachedPlayerGroups()) {
      if (names.length === maxGroups) break;
      const races = service(GroupGoals).racesStream(id).pipe(timeout(racesTimeout));
      const race = (await firstValueFrom(races, { defaultValue: [] })).find(({ isActive }) => isActive);
      if (!race || nowMillis() - race.endTime.toMillis() < maxRacePause) names.push(name);
    }
  } catch (error) {
    console.warn('The groups for reminders could not be loaded', error);
  }
  return names;
}
