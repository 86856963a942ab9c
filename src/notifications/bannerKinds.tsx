import type { ReactNode } from 'react';
import { filter, map, type Observable, pairwise } from 'rxjs';
import { membershipIn } from '../data/groups/membershipRules';
import type { Group } from '../records/groups/Group';
import { isGroupArchivedFor } from '../records/groups/Group';
import type { GroupSlot } from '../records/groups/GroupSlot';
import {
  emptyPlayerRecord,
  foundPlayerName,
  isEmptyPlayer,
  type PlayerRecord,
  playerDisplayName,
} from '../records/PlayerRecord';
import { FeatureLoader } from '../registry/contracts/FeatureLoader';
import { GamesService } from '../registry/contracts/GamesService';
import { GroupsService } from '../registry/contracts/GroupsService';
import type {
  InAppNotification,
  InGameNotificationType,
  NotificationOf,
} from '../registry/contracts/InAppNotificationService';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { Players } from '../registry/contracts/Players';
import { service } from '../registry/services';
import { openCreateGame, openGame } from '../services/games/gameNavigation';
import { openGroupHomeScreen } from '../services/groups/groupNavigation';
import { openGroupGuessingScreen } from '../services/groups/openGroupGuessingScreen';
import { enterTurn } from '../services/turns/unfinishedTurn';
import { whileWaiting } from '../ui/loading/showWaiting';
import { appNavigator } from '../ui/navigation/Navigator';
import type { PictureName } from '../ui/pictures/picture';
import { isolateName } from '../ui/text';
import { GroupPoints } from './GroupPoints';

export interface Banner {
  readonly avatar: 'player' | 'group';
  readonly subjectId: string;
  readonly title: string;
  readonly body: string;
  /** Label of the button. Without it there is no button. */
  readonly button?: string;
  readonly action?: () => unknown;
  /** Shown in place of the button. */
  readonly trailing?: ReactNode;
  /** Small picture at the corner of the avatar. */
  readonly cornerIcon?: PictureName;
  readonly hasSound?: boolean;
  /** Duration in milliseconds. */
  readonly duration?: number;
  /** Closes the banner when it emits, because what it offers is over. */
  readonly over?: Observable<unknown>;
}

/** Returns undefined if the game or group is gone, or archived by the player, or if the page on top tells the same. */
type Describe<Kind extends InGameNotificationType> = (
  notification: NotificationOf<Kind>,
) => Promise<Banner | undefined>;

const invitationTime = 30_000;

const nameInText = (player: PlayerRecord) => isolateName(foundPlayerName(player));

const kinds: { readonly [Kind in InGameNotificationType]: Describe<Kind> } = {
  async drawingReceived({ subjectId }) {
    const game = await service(GamesService).cachedGame(subjectId);
    if (!game || game.isGameArchivedByMe) return undefined;
    await game.loadPlayers();
    if (game.state.storage === 'gone') return undefined;
    return {
      avatar: 'player',
      subjectId: game.opponentId,
      title: game.opponentName,
      body: 'Sent you a drawing!',
      button: 'PLAY',
      action: () => {
        leaveOtherGame();
        openGame(game);
      },
      hasSound: true,
    };
  },
  async inviteFriend({ subjectId }) {
    const inviter = await service(Players).fetchPlayer(subjectId);
    if (isEmptyPlayer(inviter)) return undefined;
    return {
      avatar: 'player',
      subjectId,
      title: playerDisplayName(inviter),
      body: 'Invited you to play!',
      button: 'PLAY',
      action: () => {
        leaveOtherGame();
        openCreateGame(inviter, 'friends');
      },
      hasSound: true,
      duration: invitationTime,
    };
  },
  groupDrawingReceived: ({ subjectId, drawer, slot }) =>
    aboutGroup(subjectId, (group) => ({
      title: group.name,
      body: `${nameInText(drawer)} sent a drawing`,
      button: 'GUESS',
      action: () => enterTurn(slot.turnDrawingKey, () => openGuess(group, slot)),
    })),
  async groupDrawingGuessed({ subjectId, guesser, points }) {
    // Held back during a turn, the banner may come when the player is back at the group's home, which shows the points.
    if (appNavigator.isOnTop('/groupHomeScreen')) return undefined;
    return aboutGroup(subjectId, () => ({
      title: 'Drawing Guessed!',
      body: `${nameInText(guesser)} made the guess`,
      trailing: <GroupPoints points={points} />,
    }));
  },
  async groupInviteFriend({ subjectId, inviterId }) {
    const group = await findGroup(subjectId);
    if (!group) return undefined;
    // Checked, since a link can name anybody as its sender.
    const inviter = group.memberIds.includes(inviterId) && (await service(Players).fetchPlayer(inviterId));
    const isKnown = inviter && !isEmptyPlayer(inviter);
    return {
      avatar: 'group',
      subjectId,
      title: 'Knock Knock!',
      body: isKnown
        ? `${nameInText(inviter)} has invited you to join ${isolateName(group.name)}`
        : `You are invited to join ${isolateName(group.name)}`,
      button: 'JOIN',
      action: () => enterTurn(undefined, () => openGroupHomeScreen(group)),
      over: invitationAnswered(subjectId),
    };
  },
  groupStreakBreak: ({ subjectId }) =>
    aboutGroup(subjectId, () => ({
      title: 'Streak Broken!',
      body: 'The group streak has been broken',
    })),
  groupDeleted: ({ subjectId, groupName }) =>
    aboutFormerGroup(subjectId, {
      title: groupName,
      body: 'Group has been deleted!',
      cornerIcon: 'delete_noti_icn',
    }),
  playerKicked: ({ subjectId, groupName }) =>
    aboutFormerGroup(subjectId, {
      title: groupName,
      body: 'You were kicked out!',
      cornerIcon: 'alert_noti_icn',
    }),
  questCompleted: ({ subjectId, groupName }) =>
    aboutFormerGroup(subjectId, {
      title: groupName,
      body: 'Group Quest completed! Collect reward now',
    }),
  async weeklyRacePosition({ subjectId, onGroupHome, rankUp, opponentId }) {
    const leader = opponentId ? await service(Players).fetchPlayer(opponentId) : emptyPlayerRecord;
    return aboutGroup(subjectId, ({ name }) => {
      const claimed = `${nameInText(leader)} has claimed the #1 position`;
      if (onGroupHome) {
        return rankUp
          ? { title: 'You’re on top!', body: 'Keep it up & win the weekly race' }
          : { title: 'You’ve been outmatched!', body: claimed };
      }
      return { title: name, body: rankUp ? 'You’re on top in the weekly race!' : `Alert! ${claimed}` };
    });
  },
};

export function describeNotification<Kind extends InGameNotificationType>(
  notification: InAppNotification & { readonly kind: Kind },
): Promise<Banner | undefined> {
  const describe = kinds[notification.kind] as Describe<Kind>;
  return describe(notification as NotificationOf<Kind>);
}

/** Over these pages no game can be opened: taps may be the second half of a double tap. Those on a banner never are. */
function leaveOtherGame(): void {
  stopOpening();
  if (appNavigator.isOnTop('/waitPage')) appNavigator.pop();
}

/** Closes a game that is still being opened. It would come up instead of what the player has chosen since. */
function stopOpening(): void {
  if (appNavigator.isOnTop('/loadGame') || appNavigator.isOnTop('/createGame')) appNavigator.pop();
}

/** Emits when the player has joined or declined, or the invitation was withdrawn. */
function invitationAnswered(groupId: string): Observable<unknown> {
  const { playerId } = service(OwnPlayer);
  return service(GroupsService)
    .groupStream(groupId)
    .pipe(
      map((group) => (group ? membershipIn(group, playerId) : 'gone')),
      pairwise(),
      // Players who follow a link aren't on the list of those invited.
      filter(
        ([before, now]) => before !== now && (before === 'invited' || now === 'member' || now === 'gone'),
      ),
    );
}

/** If the drawing is gone by now, opens the group's home, which shows the current one. */
async function openGuess(group: Group, { turnDrawingKey }: GroupSlot): Promise<void> {
  stopOpening();
  const isOpen = await whileWaiting(() => openGroupGuessingScreen(group, turnDrawingKey));
  if (!isOpen) openGroupHomeScreen(group);
}

async function findGroup(groupId: string): Promise<Group | undefined> {
  await service(FeatureLoader).open('groups');
  return service(GroupsService).getGroupCached(groupId);
}

type Message = Omit<Banner, 'avatar' | 'subjectId'>;

async function aboutGroup(groupId: string, describe: (group: Group) => Message): Promise<Banner | undefined> {
  const group = await findGroup(groupId);
  if (!group || isGroupArchivedFor(group, service(OwnPlayer).playerId)) return undefined;
  return { avatar: 'group', subjectId: groupId, ...describe(group) };
}

/** For messages about a group that may be deleted, or that the player can't read any more. */
async function aboutFormerGroup(groupId: string, message: Message): Promise<Banner | undefined> {
  const group = await findGroup(groupId).catch(() => undefined);
  if (group && isGroupArchivedFor(group, service(OwnPlayer).playerId)) return undefined;
  return { avatar: 'group', subjectId: groupId, ...message };
}
