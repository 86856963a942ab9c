import { isNetworkFailure } from '../../backend/BackendError';
import type { GroupDrawing } from '../../records/DrawingData';
import type { Group } from '../../records/groups/Group';
import { TrackingEvent, UiScreen } from '../../records/tracking';
import type { Word } from '../../records/Word';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { FeatureLoader } from '../../registry/contracts/FeatureLoader';
import type { GroupLinks } from '../../registry/contracts/GroupLinks';
import type { TurnKey } from '../../registry/contracts/GroupPlayService';
import { GroupsService } from '../../registry/contracts/GroupsService';
import { service } from '../../registry/services';
import { loadOnce } from '../../state/loadOnce';
import { inTime } from '../../state/waits';
import { appNavigator, type PageEntry } from '../../ui/navigation/Navigator';
import { showToast } from '../../ui/overlays/toasts';
import { closeAboveHome, replaceAboveHome } from '../home/homeNavigation';
import { enterTurn } from '../turns/unfinishedTurn';
import { groupProperties } from './groupProperties';
import { trackViewGroupScreen } from './trackViewGroupScreen';

declare module '../../ui/navigation/Navigator' {
  interface Routes {
    /** Shows the group's canvases, to guests, too. The page starts with this group, and shows its later changes. */
    '/groupHomeScreen': [group: Group];
    '/groupChatScreen': [group: Group];
    /** The player's turn on a canvas, from `startGroupTurn`. */
    '/groupWordSelection': [group: Group, turn: TurnKey];
    '/groupDrawingScreen': [group: Group, turn: TurnKey, word: Word];
    '/groupGuessingScreen': [group: Group, drawing: GroupDrawing];
    '/joinGroups': [];
    '/createGroup': [];
    '/groupInfo': [group: Group];
    '/groupDetails': [group: Group];
    '/removedPlayers': [group: Group];
    /** Adds friends to a new group. */
    '/manageGroupMembers': [group: Group];
  }
}

let latestHome: { readonly groupId: string; readonly page: number | undefined } | undefined;

/**
 * Returns to the group's home if it is open below other pages. Otherwise opens it in place of all pages above the app's
 * home: a turn that the player has left would go on unseen there, and keep others from opening.
 */
export function openGroupHomeScreen(group: Group): void {
  const isOpen = ({ key }: PageEntry) => key === latestHome?.page && latestHome.groupId === group.id;
  if (appNavigator.stack.value.some(isOpen)) {
    appNavigator.popUntil(isOpen);
    return;
  }
  closeAboveHome();
  replaceAboveHome('/groupHomeScreen', [group]);
  latestHome = { groupId: group.id, page: appNavigator.top?.key };
}

export const isAtGroupHome = (groupId: string): boolean =>
  latestHome?.groupId === groupId && appNavigator.top?.key === latestHome.page;

export function openGroupInfo(group: Group): void {
  void appNavigator.push('/groupInfo', [group]);
  trackViewGroupScreen(group, UiScreen.groupHome, UiScreen.groupProfile);
}

export function openGroupChat(group: Group): void {
  if (appNavigator.isOnTop('/groupChatScreen')) return;
  const isAtHome = appNavigator.isOnTop('/groupHomeScreen');
  void appNavigator.push('/groupChatScreen', [group]);
  // A look at the chat during a turn isn't reported.
  if (!isAtHome) return;
  trackViewGroupScreen(group, UiScreen.groupHome, UiScreen.groupChat);
  service(AppAnalytics).logEvent(TrackingEvent.chatView, groupProperties(group));
}

/** Milliseconds. The game opens without knowing whether a link is valid, and a group even if its page is still loading. */
const longestWait = 5000;
/** Milliseconds after which a group that was tapped doesn't open any more. */
const openTimeout = 20_000;

/** Waits only once, since a link first asks whether it can be opened. */
const preloadHome = loadOnce(() => inTime(longestWait, appNavigator.preload('/groupHomeScreen')));

/** Returns the group once its home can open without a wait. */
async function fetchGroup(groupId: string): Promise<Group | undefined> {
  const page = preloadHome();
  await service(FeatureLoader).open('groups');
  const group = await service(GroupsService).getGroupCached(groupId);
  if (group) await page;
  return group;
}

export const groupLinks: GroupLinks = {
  async canOpen(groupId) {
    const isThere = fetchGroup(groupId).then((group) => group !== undefined);
    try {
      return (await inTime(longestWait, isThere)) ?? true;
    } catch (error) {
      if (isNetworkFailure(error)) return true;
      throw error;
    }
  },
  async openFromLink(groupId) {
    const isHere = appNavigator.noteTop();
    const group = await inTime(openTimeout, fetchGroup(groupId)).catch(() => undefined);
    if (!isHere()) return;
    if (group) void enterTurn(undefined, () => openGroupHomeScreen(group));
    else showToast('This group cannot be opened right now.');
  },
};
