import {
  catchError,
  distinctUntilChanged,
  EMPTY,
  firstValueFrom,
  map,
  merge,
  pairwise,
  switchMap,
} from 'rxjs';
import { artistShare } from '../../data/groups/guessRules';
import type { GroupSlot } from '../../records/groups/GroupSlot';
import { isEmptyPlayer } from '../../records/PlayerRecord';
import type { GroupActivity } from '../../registry/contracts/GroupActivity';
import type { GroupPlayService } from '../../registry/contracts/GroupPlayService';
import type { GroupsService } from '../../registry/contracts/GroupsService';
import type { InAppNotification } from '../../registry/contracts/InAppNotificationService';
import type { Players } from '../../registry/contracts/Players';
import { serviceKey } from '../../registry/Registry';
import { Disposer } from '../../state/Disposer';
import { appNavigator } from '../../ui/navigation/Navigator';

interface CanvasAnnouncerNeeds {
  readonly playerId: string;
  readonly groups: Pick<GroupsService, 'playerGroups'>;
  readonly play: Pick<GroupPlayService, 'slotsStream' | 'watchSlotGuessData'>;
  readonly players: Pick<Players, 'fetchPlayer'>;
  readonly activity: Pick<GroupActivity, 'isOpen'>;
  readonly announce: (news: InAppNotification) => void;
}

/** Shows banners about new drawings and guesses on the canvases of all the player's groups. */
export class CanvasAnnouncer {
  private readonly resources = new Disposer();

  constructor(private readonly needs: CanvasAnnouncerNeeds) {
    const { groups, play } = needs;
    const changesIn = (groupId: string) =>
      play.slotsStream(groupId).pipe(
        pairwise(),
        catchError(() => EMPTY),
      );
    this.resources.add(
      groups.playerGroups
        .pipe(
          map((own) => own.map(({ id }) => id).sort()),
          distinctUntilChanged((one, other) => one.join() === other.join()),
          switchMap((ids) => merge(...ids.map(changesIn))),
        )
        .subscribe(([before, after]) => {
          for (const slot of after) {
            const old = before.find(({ id }) => id === slot.id);
            if (old)
              void this.compare(old, slot).catch((error) =>
                console.warn('The news of a canvas could not be announced', error),
              );
          }
        }),
    );
  }

  close(): void {
    this.resources.dispose();
  }

  private async compare(old: GroupSlot, slot: GroupSlot): Promise<void> {
    const { playerId, play, players, activity, announce } = this.needs;
    const subjectId = slot.groupId;
    const isOpen = activity.isOpen(subjectId);
    const isOthers = slot.turn !== playerId;
    if (old.state === 'draw' && slot.state === 'guess' && isOthers && !isOpen) {
      const drawer = await players.fetchPlayer(slot.turn);
      if (!isEmptyPlayer(drawer)) announce({ kind: 'groupDrawingReceived', subjectId, drawer, slot });
    }
    const isGuessed = old.state === 'guess' && old.turn === playerId && slot.state === 'draw' && isOthers;
    // No banner at the group's home, which shows the guess itself.
    if (isGuessed && isOpen && !appNavigator.isOnTop('/groupHomeScreen')) {
      const drawing = { id: old.turnDrawingKey, groupId: subjectId, slotId: slot.id };
      const [guesser, guesses] = await Promise.all([
        players.fetchPlayer(slot.turn),
        firstValueFrom(play.watchSlotGuessData(drawing)),
      ]);
      if (isEmptyPlayer(guesser)) return;
      announce({ kind: 'groupDrawingGuessed', subjectId, guesser, points: artistShare(guesses) });
    }
  }
}
export const CanvasAnnouncerKey = serviceKey<CanvasAnnouncer>('CanvasAnnouncer');
