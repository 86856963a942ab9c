import { firstValueFrom } from 'rxjs';
import { canvasPrice } from '../../data/groups/canvasRules';
import type { SlotState } from '../../records/enumerations';
import type { Group } from '../../records/groups/Group';
import { TrackingEvent } from '../../records/tracking';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { GroupPlayService } from '../../registry/contracts/GroupPlayService';
import { GroupsService } from '../../registry/contracts/GroupsService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';

/** Logs an event about a group, with the states of its canvases and the player's streak. */
async function track(event: TrackingEvent, group: Group, details: object): Promise<void> {
  const [slots, members] = await Promise.all([
    service(GroupPlayService).loadGroupSlots(group.id),
    firstValueFrom(service(GroupsService).groupMembersStream(group.id), { defaultValue: [] }),
  ]);
  const count = (state: SlotState) => slots.filter((slot) => slot.state === state).length;
  const { playerId } = service(OwnPlayer);
  service(AppAnalytics).logEvent(event, {
    group_id: group.id,
    ...details,
    num_of_players: group.memberIds.length,
    slots: slots.length,
    slots_guess: count('guess'),
    slots_draw: count('draw'),
    slots_empty: count('empty'),
    player_streak: members.find((member) => member.playerId === playerId)?.contributionStreak ?? 0,
    streak: group.currentStreak,
    max_streak: group.maxStreak,
    type: group.type,
  });
}

const logFailure = (tracking: Promise<void>): void =>
  void tracking.catch((error) => console.error('An event about a group could not be logged', error));

export const trackOpenGroup = (group: Group): void => logFailure(track(TrackingEvent.openGroup, group, {}));

export const trackBuyCanvas = (group: Group): void =>
  logFailure(track(TrackingEvent.buyCanvas, group, { count: 1, price: canvasPrice }));

/** Logs a drawing that no member has guessed: too many gave up, or the time was over. */
export const trackLostDrawing = (
  isExpired: boolean,
  group: Group,
  drawingId: string,
  attempts: number,
): void => {
  const event = isExpired ? TrackingEvent.drawingExpireGroup : TrackingEvent.drawingFailGroup;
  logFailure(track(event, group, { drawing_id: drawingId, attempts }));
};
