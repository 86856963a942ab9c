import type { GameModel } from '../data/games/GameModel';
import { EditProfileStep, TrackingEvent } from '../records/tracking';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { AudioService } from '../registry/contracts/AudioService';
import { service } from '../registry/services';
import { currentFtueVariant } from '../services/analytics/logFtueStep';
import { gameProperties } from '../services/games/gameProperties';
import type { RouteTable } from '../ui/navigation/Navigator';
import { cachePictures } from '../ui/pictures/picture';
import { badgeIds, rewardPictures, settingsIcons } from '../ui/pictures/pictureSets';
import { isTabletLayout } from '../ui/units';

/** All routes with their pages. */
export const pages: RouteTable = {
  '/home': { load: () => import('../home/HomePage'), transition: 'fade', onOpen: logHomeScreen },
  homeAfterFtueSkip: { load: () => import('../home/HomeAfterSkipPage'), onOpen: logHomeScreen },
  '/searchPlayer': { load: () => import('../games/SearchPage') },
  '/createGame': { swipeBack: true, load: () => import('../games/CreateGamePage'), onOpen: playBattleSound },
  '/loadGame': { swipeBack: true, load: () => import('../games/LoadGamePage'), onOpen: playBattleSound },
  '/randomMatch': {
    swipeBack: true,
    load: () => import('../games/RandomMatchPage'),
    onOpen: playBattleSound,
  },
  '/waitPage': { swipeBack: true, load: () => import('../games/WaitPage'), onOpen: logChatView },
  '/gameChat': { load: () => import('../games/chat/GameChatPage') },
  '/createPlayer': { load: () => import('../account/CreatePlayerPage'), onOpen: logEditProfileStart },
  '/levelProgress': {
    load: () => {
      // A tap on an earned badge shows it in large.
      void cachePictures(badgeIds.map((id) => `badges/${id}` as const));
      return import('../economy/levels/LevelProgressPage');
    },
    smallPictures: [...rewardPictures, 'tick_frame_18'],
  },
  '/shop': { load: () => import('../economy/shop/ShopPage') },
  '/groupHomeScreen': {
    swipeBack: true,
    feature: 'groups',
    load: () => import('../groups/quests/GroupHomePage'),
  },
  '/groupQuest': { swipeBack: true, feature: 'groups', load: () => import('../groups/quests/QuestPage') },
  '/weeklyRace': { swipeBack: true, feature: 'groups', load: () => import('../groups/quests/RacePage') },
  '/rewards': { swipeBack: true, feature: 'groups', load: () => import('../groups/quests/RewardsPage') },
  '/joinGroups': {
    swipeBack: true,
    feature: 'groups',
    load: () => import('../groups/membership/JoinGroupsPage'),
  },
  '/createGroup': {
    feature: 'groups',
    load: () => import('../groups/membership/CreateGroupPage'),
    pictures: () => ['badges/bdgDesigner'],
  },
  '/groupInfo': { feature: 'groups', load: () => import('../groups/membership/GroupInfoPage') },
  '/groupDetails': { feature: 'groups', load: () => import('../groups/membership/EditGroupPage') },
  '/removedPlayers': { feature: 'groups', load: () => import('../groups/membership/RemovedPlayersPage') },
  '/manageGroupMembers': { feature: 'groups', load: () => import('../groups/membership/AddFriendsPage') },
  '/groupChatScreen': { feature: 'groups', load: () => import('../groups/chat/GroupChatPage') },
  '/settings': {
    load: () => import('../profile/SettingsPage'),
    pictures: () => ['pencilo_listens', 'pencilo_hands', 'notes_gold', 'notes_sky', 'town_day'],
    smallPictures: settingsIcons,
  },
  '/spotLight': {
    load: () => import('../spotlight/SpotlightPage'),
    pictures: () => [
      'reactions/heart_eyes',
      'reactions/kissing',
      'reactions/partying',
      'groups/invite_plus_icn',
    ],
    transition: 'fade',
  },
  '/wordSelection': { load: () => import('../turns/words/WordSelectionPage') },
  '/inspirationStore': { load: () => import('../inspiration/store/InspirationStorePage') },
  '/draw': { swipeBack: true, load: () => import('../turns/draw/DrawPage') },
  '/guess': { swipeBack: true, load: () => import('../turns/guess/GuessPage') },
  '/groupWordSelection': {
    feature: 'groups',
    load: () => import('../groups/play/words/GroupWordSelectionPage'),
  },
  '/groupGuessingScreen': {
    swipeBack: true,
    feature: 'groups',
    load: () => import('../groups/play/guess/GroupGuessingPage'),
  },
  '/groupDrawingScreen': {
    swipeBack: true,
    feature: 'groups',
    load: () => import('../groups/play/draw/GroupDrawingPage'),
  },
  '/playback': { swipeBack: true, load: () => import('../turns/playback/PlaybackPage') },
  '/events': { feature: 'events', load: () => import('../events/EventsPage') },
  '/guessRushEvent': { feature: 'events', load: () => import('../events/EventLevelPage') },
  '/ftue': {
    load: () => import('../tutorial/FtuePage'),
    pictures: () => [isTabletLayout() ? 'background_tablet' : 'background', 'ftue_title', 'ftue_graphic'],
    transition: 'fade',
    onOpen: logFtueStart,
  },
  '/loading': { load: () => import('../account/LoadingScreen'), transition: 'none' },
};

function logEditProfileStart(): void {
  service(AppAnalytics).logEvent(TrackingEvent.editProfile, { step: EditProfileStep.start }, true);
}

function logFtueStart(): void {
  service(AppAnalytics).logEvent(TrackingEvent.ftueStart, { ftueVariant: currentFtueVariant() });
  service(AppAnalytics).logBackendAnalyticsEvent(TrackingEvent.ftueStart);
}

function logChatView([game]: readonly [GameModel]): void {
  service(AppAnalytics).logEvent(TrackingEvent.chatView, gameProperties(game));
}

function logHomeScreen(): void {
  service(AppAnalytics).logEvent(TrackingEvent.homeScreen);
}

function playBattleSound(): void {
  service(AudioService).playSoundAfter(100, 'audio/battle_screen.mp3');
}
