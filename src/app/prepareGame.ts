import { Capacitor } from '@capacitor/core';
import { filter, firstValueFrom, merge } from 'rxjs';
import { firstScreenShown } from '../device/screen';
import { versusPictures } from '../games/versusPictures';
import { tabPictures } from '../home/tabPictures';
import { boostNames } from '../records/boosts';
import type { AppLoadingService } from '../registry/contracts/AppLoadingService';
import { EventsService } from '../registry/contracts/EventsService';
import { FeatureLoader } from '../registry/contracts/FeatureLoader';
import { GroupsService } from '../registry/contracts/GroupsService';
import { WordService } from '../registry/contracts/WordService';
import { service } from '../registry/services';
import { isHome } from '../services/home/homeNavigation';
import { tryUntilDone } from '../state/tryUntilDone';
import { delayMilliseconds, whenStill } from '../state/waits';
import { appNavigator, type RouteName } from '../ui/navigation/Navigator';
import {
  type FilmName,
  loadSmallPictures,
  type PictureName,
  preloadInTurn,
  preloadPictures,
} from '../ui/pictures/picture';
import { turnIcons } from '../ui/pictures/pictureSets';
import { prepareTexts } from '../ui/preparedTexts';
import { fetchPlayerCode } from './registerAppServices';
import { preloadPage } from './routeTable';

/** Pages that follow the landing screen and the practice game. An invitation opens a game right after it. */
const firstPages: readonly RouteName[] = ['/ftue', '/home', 'homeAfterFtueSkip', '/createGame'];
/** Pages that are needed during a game. */
const gamePages: readonly RouteName[] = [
  '/loadGame',
  '/createGame',
  '/waitPage',
  '/guess',
  '/playback',
  '/wordSelection',
  '/draw',
  '/randomMatch',
  '/gameChat',
  '/inspirationStore',
  '/shop',
];
/** These bring many pictures of their own, so they come after those of a turn. */
const otherPages: readonly RouteName[] = ['/spotLight', '/levelProgress', '/settings'];
/** Pages behind the buttons of the groups tab, for players without a group, too. */
const newGroupPages: readonly RouteName[] = ['/createGroup', '/joinGroups', '/manageGroupMembers'];
const groupPages: readonly RouteName[] = [
  '/groupHomeScreen',
  '/groupGuessingScreen',
  '/groupWordSelection',
  '/groupDrawingScreen',
  '/groupQuest',
  '/weeklyRace',
  '/groupChatScreen',
  '/groupInfo',
  '/rewards',
];
/** Pictures of the first screens of a turn. */
const pictures: readonly (PictureName | FilmName)[] = [
  'back_button',
  'btn_popup_close',
  'word_refresh_icn',
  'word_pack_ribbon',
  'word_pack_newlabel',
  'inspiration/insprtn_owl_dummy',
  'pencil_icn',
  'undo',
  'eraser_icn',
  'empty_tile',
  'guess_fastfrwrd_btn',
  'guess_close_btn',
  'shuffle_icn',
  'return_icn',
  'chat_sent_icn',
  ...boostNames.map((boost) => `boost_${boost}_icn` as const),
  'films/cinema_frame_',
  'confetti',
  'party_popper',
  'pencilo_cinema',
];

/**
 * Milliseconds before anything is preloaded, so that the current screen can load the rest of its own content first.
 */
const preloadDelay = 1000;

/** Loads pages one by one while nothing moves; all at once would freeze the screen for a moment. */
async function preloadPages(names: readonly RouteName[]): Promise<void> {
  for (const name of names) {
    await whenStill();
    await preloadPage(name);
  }
}

/** Preloads the next pages while a new player looks at the first one, so that no empty page appears in between. */
export async function prepareFirstPages({ stages }: AppLoadingService): Promise<void> {
  const { stage: first } = await firstValueFrom(
    stages.pipe(filter(({ stage }) => stage === 'unauthenticated' || stage === 'ftue')),
  );
  // On a slow phone this would hold up the pictures of the first screen.
  await firstScreenShown;
  void fetchPlayerCode().then(({ loadNameLists }) => {
    // Whoever signs in now may need a name at once. If this fails, it is loaded then.
    if (first === 'unauthenticated') loadNameLists().catch(() => {});
  });
  await delayMilliseconds(preloadDelay);
  await preloadPages(firstPages);
}

/**
 * Preloads the groups tab and the pages behind its buttons for all players, and the other group pages once the player is
 * in a group or invited to one.
 */
async function prepareGroups(): Promise<void> {
  await service(FeatureLoader).open('groups');
  await whenStill();
  await import('../home/groups/GroupsTab');
  await preloadPages(newGroupPages);
  const { playerGroups, invitations } = service(GroupsService);
  const found = merge(playerGroups, invitations).pipe(filter(({ length }) => length > 0));
  if (await firstValueFrom(found, { defaultValue: undefined })) await preloadPages(groupPages);
}

/** Loads one part after the other while home is open and nothing moves. A replay needs the whole phone. */
async function loadAtHome(parts: ReadonlyArray<() => Promise<unknown>>): Promise<void> {
  for (const load of parts) {
    await firstValueFrom(appNavigator.stack.pipe(filter((pages) => isHome(pages.at(-1)?.name))));
    await whenStill();
    await load();
  }
}

/** Preloads home's other tabs, so that each opens at once and whole. */
async function prepareTabs(): Promise<void> {
  await loadAtHome([
    ...tabPictures.map((name) => () => preloadPictures([name])),
    () => import('../home/profile/ProfileTab'),
    () => import('../events/EventsTabScreen'),
    () => preloadPage('/guessRushEvent'),
  ]);
  const { eventPictureName } = await import('../events/EventImage');
  const events = await service(EventsService).loadedEvents();
  const names = events.flatMap(({ event: { assets } }) =>
    [assets.bgImg, assets.titleImg].map(eventPictureName),
  );
  await loadAtHome(names.map((name) => () => preloadPictures([name])));
}

/** Preloads all screens of a game once home is open, so that they appear at once and also work offline. */
export async function prepareGame(): Promise<void> {
  await firstValueFrom(appNavigator.stack.pipe(filter(([first]) => isHome(first?.name))));
  if (Capacitor.getPlatform() === 'ios') {
    void import('../ui/navigation/followBackSwipes').then(({ followBackSwipes }) => followBackSwipes());
  }
  if (matchMedia('(hover: hover)').matches) {
    void import('../ui/followWheel').then(({ followWheel }) => followWheel());
  }
  await delayMilliseconds(preloadDelay);
  void preloadInTurn(versusPictures, { atATime: 2 });
  await preloadPages(gamePages);
  // Once the game is updated on the server, banners couldn't be loaded any more.
  void import('../notifications/openBanner').catch(() => {});
  void prepareGroups().catch((error) => console.error('The pages of groups could not be preloaded', error));
  void tryUntilDone(
    () => service(WordService).loaded(),
    () => true,
  );
  await loadSmallPictures(turnIcons);
  await preloadInTurn(pictures);
  await preloadPages(otherPages);
  await prepareTexts();
  await prepareTabs().catch((error) => console.error('The tabs could not be preloaded', error));
}
