import { PlayerWatch, PlayerWatchKey } from '../account/PlayerWatch';
import type { Backend } from '../backend/Backend';
import { GameChat } from '../data/chat/GameChat';
import { fetchDrawingById } from '../data/drawings/fetchDrawingById';
import { StoredPictures } from '../data/drawings/StoredPictures';
import { GamesRepository } from '../data/games/GamesRepository';
import { LiveGames } from '../data/games/LiveGames';
import { MatchQueue } from '../data/games/MatchQueue';
import { LiveInventory } from '../data/inventory/LiveInventory';
import { Shop } from '../data/inventory/Shop';
import { defaultPlayerInventory, ShopCatalog } from '../data/inventory/ShopCatalog';
import { OpponentList } from '../data/players/OpponentList';
import { registerPlayers } from '../data/players/registerPlayers';
import { LiveProgression } from '../data/progression/LiveProgression';
import { readDataFile } from '../data/readDataFile';
import { LiveSpotlight } from '../data/spotlight/LiveSpotlight';
import { FileStorage } from '../data/storage/FileStorage';
import { SupportRepository } from '../data/support/SupportRepository';
import { createGuessRecordRepository } from '../guessing/createGuessRecordRepository';
import { HomeCards, HomeCardsKey } from '../home/cards/HomeCards';
import { PlayerNotifications, PlayerNotificationsKey } from '../notifications/PlayerNotifications';
import { AccountService } from '../registry/contracts/AccountService';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { AppEventBus } from '../registry/contracts/AppEventBus';
import { ChatService } from '../registry/contracts/ChatService';
import { DrawingPictures } from '../registry/contracts/DrawingPictures';
import { FeatureLoader } from '../registry/contracts/FeatureLoader';
import { GameOptions } from '../registry/contracts/GameOptions';
import { GamesService } from '../registry/contracts/GamesService';
import { GroupLinks } from '../registry/contracts/GroupLinks';
import { GuessRecordRepository } from '../registry/contracts/GuessRecordRepository';
import { InAppNotificationService } from '../registry/contracts/InAppNotificationService';
import { InventoryService } from '../registry/contracts/InventoryService';
import { LevelProgressionService } from '../registry/contracts/LevelProgressionService';
import { MatchmakingService } from '../registry/contracts/MatchmakingService';
import { OpponentListService } from '../registry/contracts/OpponentListService';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { PlayerFriends } from '../registry/contracts/PlayerFriends';
import { PlayerPresence } from '../registry/contracts/PlayerPresence';
import { PlayerRestriction } from '../registry/contracts/PlayerRestriction';
import { Players } from '../registry/contracts/Players';
import { PreferenceStore } from '../registry/contracts/PreferenceStore';
import { ShopPackService } from '../registry/contracts/ShopPackService';
import { SpotlightService } from '../registry/contracts/SpotlightService';
import { StorageService } from '../registry/contracts/StorageService';
import { SupportService } from '../registry/contracts/SupportService';
import { WordChoiceService, WordService } from '../registry/contracts/WordService';
import { openPlayerScope, service } from '../registry/services';
import { Account } from '../services/account/Account';
import { groupLinks } from '../services/groups/groupNavigation';
import { loadPart } from '../ui/loading/reloadGame';
import { showToast } from '../ui/overlays/toasts';
import { PlayerWords } from '../words/PlayerWords';
import { randomUserName } from '../words/userNames';
import { WordDataService } from '../words/WordDataService';
import { PlayerFeatureLoader } from './features/PlayerFeatureLoader';

/** For `prepareFirstPages`, which loads this file before anybody has signed in. */
export { loadNameLists } from '../words/userNames';

/** Registers all services of a signed-in player. They are closed together when the player signs out. */
export function registerUserServices(playerId: string, backend: Backend): void {
  const scope = openPlayerScope();
  const { documents, files, functions } = backend;
  const analytics = service(AppAnalytics);
  const logEvent = analytics.logEvent.bind(analytics);
  const storage = scope.register(StorageService, new FileStorage(files));
  const catalog = new ShopCatalog(readDataFile);
  const defaultInventory = () => defaultPlayerInventory(catalog);
  registerPlayers(scope, {
    playerId,
    backend,
    storage,
    games: () => scope.get(GamesService),
    defaultInventory,
    generateUserName: randomUserName,
    logEvent,
  });
  const player = scope.get(OwnPlayer);
  const players = scope.get(Players);
  scope.register(
    PlayerWatchKey,
    new PlayerWatch(player, scope.get(PlayerPresence), service(PreferenceStore)),
  );
  const tellRefused = () => showToast('That could not be saved, so it was undone.');
  const inventory = scope.register(
    InventoryService,
    new LiveInventory({
      player,
      documents,
      analytics,
      defaultInventory,
      onRefused: (source) => {
        // These say themselves what has happened, since another phone may have been first.
        if (source !== 'groupReward' && source !== 'levelup') tellRefused();
        service(AppEventBus).next({ type: 'InventoryRefusedEvent' });
      },
    }),
  );
  scope.register(ShopPackService, new Shop({ playerId, documents, catalog, inventory, analytics }));
  scope.register(
    LevelProgressionService,
    new LiveProgression({
      documents,
      player,
      inventory,
      analytics,
      readFile: readDataFile,
      onLevelRefused: tellRefused,
    }),
  );
  const banners = service(InAppNotificationService).bannerEvents;
  const gamesRepository = new GamesRepository(documents, playerId);
  const games = scope.register(
    GamesService,
    new LiveGames({
      playerId,
      repository: gamesRepository,
      watchPlayer: (id) => players.playerStream(id),
      onDrawingReceived: (subjectId) => banners.next({ kind: 'drawingReceived', subjectId }),
    }),
  );
  scope.register(ChatService, new GameChat(documents, playerId));
  scope.register(SupportService, new SupportRepository(documents, playerId));
  scope.register(MatchmakingService, new MatchQueue(documents, playerId));
  scope.register(
    OpponentListService,
    new OpponentList({
      functions,
      players,
      friends: scope.get(PlayerFriends),
      restriction: scope.get(PlayerRestriction),
      games,
    }),
  );
  scope.register(AccountService, new Account(functions, player));
  const findDrawing = (drawingId: string) => fetchDrawingById(documents, drawingId);
  scope.register(
    DrawingPictures,
    new StoredPictures({
      storage,
      fetchDrawingById: findDrawing,
      paint: async (drawing) => (await import('../drawing/renderDrawingPng')).renderDrawingPng(drawing),
    }),
  );
  scope.register(
    SpotlightService,
    new LiveSpotlight({
      playerId,
      documents,
      fetchDrawingById: findDrawing,
      logEvent,
    }),
  );
  scope.register(HomeCardsKey, new HomeCards());
  scope.register(PlayerNotificationsKey, new PlayerNotifications(backend.messages));
  const words = new PlayerWords({
    data: new WordDataService((file) =>
      loadPart(async () => (await import('../words/readWordFile')).readWordFile(file)),
    ),
    documents,
    player,
    preferences: service(PreferenceStore),
    analytics,
  });
  scope.register(WordService, words);
  scope.register(WordChoiceService, words);
  scope.register(GroupLinks, groupLinks);
  scope.register(GameOptions, {
    showGameOptions: async (game) =>
      (await import('../games/chat/showGameSettingsSheet')).showGameSettingsSheet(game),
  });
  scope.register(GuessRecordRepository, createGuessRecordRepository(documents));
  scope.register(FeatureLoader, new PlayerFeatureLoader({ scope, playerId, backend }));
}
