import { connectLocalBackend } from '../../backend/local/LocalBackend';
import { LiveInventory } from '../../data/inventory/LiveInventory';
import { Shop } from '../../data/inventory/Shop';
import { defaultPlayerInventory, ShopCatalog } from '../../data/inventory/ShopCatalog';
import { LivePlayers } from '../../data/players/LivePlayers';
import { LiveProgression } from '../../data/progression/LiveProgression';
import { readDataFile } from '../../data/readDataFile';
import { FileStorage } from '../../data/storage/FileStorage';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { AudioService } from '../../registry/contracts/AudioService';
import { InventoryService } from '../../registry/contracts/InventoryService';
import { LevelProgressionService } from '../../registry/contracts/LevelProgressionService';
import { PlayerService } from '../../registry/contracts/PlayerService';
import { ShopPackService } from '../../registry/contracts/ShopPackService';
import { appScope } from '../../registry/services';
import { GameAudio } from '../../services/audio/GameAudio';
import { WebAudioOutput } from '../../services/audio/WebAudioOutput';
import { settings } from '../../settings';
import { showToast } from '../../ui/overlays/toasts';

/** A guest with a real purse, without the rest of the game. */
export async function openEconomy(): Promise<void> {
  const backend = connectLocalBackend({ url: settings.backendUrl, storage: localStorage });
  const { documents, accounts } = backend;
  const { uid: playerId } = accounts.currentUser.uid
    ? accounts.currentUser
    : await accounts.signInAnonymously();
  const output = new WebAudioOutput();
  appScope.register(
    AudioService,
    new GameAudio({ prefGetBool: () => true, prefSetBool: async () => true }, () => output.createPlayer()),
  );
  const quiet = () => {};
  const analytics = new Proxy({} as AppAnalytics, { get: () => quiet });
  appScope.register(AppAnalytics, analytics);
  const catalog = new ShopCatalog(readDataFile);
  const inventory = appScope.register(
    InventoryService,
    new LiveInventory({
      playerId,
      documents,
      analytics,
      defaultInventory: () => defaultPlayerInventory(catalog),
      onRefused: () => showToast('Refused'),
    }),
  );
  const players = appScope.register(
    PlayerService,
    new LivePlayers({
      playerId,
      backend,
      storage: new FileStorage(backend.files),
      games: () => ({ isBlockedOpponent: () => false, loadedGames: () => [] }),
      createInventory: () => inventory.createPlayerInventory(),
      generateUserName: () => `lab${Date.now().toString(36)}`,
      fetchFacebookFriendIds: async () => [],
      logEvent: quiet,
    }),
  );
  appScope.register(ShopPackService, new Shop({ playerId, documents, catalog, inventory, analytics }));
  const levels = appScope.register(
    LevelProgressionService,
    new LiveProgression({ documents, players, inventory, analytics, readFile: readDataFile }),
  );
  const player = await players.loadCurrentPlayer();
  if (player.user.id === '') await players.createPlayerFromDisplayName('', '');
  if (!players.currentPlayer.user.level) await levels.handleLevelUp(10);
}
