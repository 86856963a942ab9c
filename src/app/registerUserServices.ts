import type { Backend } from '../backend/Backend';
import { fetchDrawingById } from '../data/drawings/fetchDrawingById';
import { GamesRepository } from '../data/games/GamesRepository';
import { LiveGames } from '../data/games/LiveGames';
import { MatchQueue } from '../data/games/MatchQueue';
import { LivePlayers } from '../data/players/LivePlayers';
import { OpponentList } from '../data/players/OpponentList';
import { LiveSpotlight } from '../data/spotlight/LiveSpotlight';
import { FileStorage } from '../data/storage/FileStorage';
import { createGuessRecordRepository } from '../guessing/createGuessRecordRepository';
import { AccountService } from '../registry/contracts/AccountService';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { GamesService } from '../registry/contracts/GamesService';
import { GuessRecordRepository } from '../registry/contracts/GuessRecordRepository';
import { MatchmakingService } from '../registry/contracts/MatchmakingService';
import { OpponentListService } from '../registry/contracts/OpponentListService';
import { PlayerService } from '../registry/contracts/PlayerService';
import { PreferenceStore } from '../registry/contracts/PreferenceStore';
import { SpotlightService } from '../registry/contracts/SpotlightService';
import { StorageService } from '../registry/contracts/StorageService';
import { WordChoiceService, WordService } from '../registry/contracts/WordService';
import { openPlayerScope, service } from '../registry/services';
import { Account } from '../services/account/Account';
import { PlayerWords } from '../words/PlayerWords';
import { readWordFile } from '../words/readWordFile';
import { randomUserName } from '../words/userNames';
import { WordDataService } from '../words/WordDataService';

/** Everything that belongs to one signed-in player. It is closed whole when they leave. */
export function registerUserServices(playerId: string, backend: Backend): void {
  const scope = openPlayerScope();
  const { documents, files, functions } = backend;
  const analytics = service(AppAnalytics);
  const logEvent = analytics.logEvent.bind(analytics);
  const storage = scope.register(StorageService, new FileStorage(files));
  const players = scope.register(
    PlayerService,
    new LivePlayers({
      playerId,
      backend,
      storage,
      games: () => scope.get(GamesService),
      createInventory: async () => {},
      generateUserName: randomUserName,
      fetchFacebookFriendIds: () => backend.accounts.friendIds('facebook.com'),
      logEvent,
    }),
  );
  const gamesRepository = new GamesRepository(documents, playerId);
  const games = scope.register(
    GamesService,
    new LiveGames({ playerId, repository: gamesRepository, fetchPlayer: (id) => players.fetchPlayer(id) }),
  );
  scope.register(MatchmakingService, new MatchQueue(playerId, gamesRepository));
  scope.register(OpponentListService, new OpponentList(functions, players, games));
  scope.register(AccountService, new Account(functions, players));
  scope.register(
    SpotlightService,
    new LiveSpotlight({
      playerId,
      documents,
      fetchDrawingById: (drawingId) => fetchDrawingById(documents, drawingId),
      logEvent,
    }),
  );
  const words = new PlayerWords({
    data: new WordDataService(readWordFile),
    documents,
    players,
    preferences: service(PreferenceStore),
    analytics,
  });
  scope.register(WordService, words);
  scope.register(WordChoiceService, words);
  scope.register(GuessRecordRepository, createGuessRecordRepository(documents, playerId));
}
