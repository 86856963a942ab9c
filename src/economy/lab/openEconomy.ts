import { nowMillis } from '../../backend/clock';
import { connectLocalBackend } from '../../backend/local/LocalBackend';
import { LiveInventory } from '../../data/inventory/LiveInventory';
import { Shop } from '../../data/inventory/Shop';
import { defaultPlayerInventory, ShopCatalog } from '../../data/inventory/ShopCatalog';
import { registerPlayers } from '../../data/players/registerPlayers';
import { LiveProgression } from '../../data/progression/LiveProgression';
import { readDataFile } from '../../data/readDataFile';
import { FileStorage } from '../../data/storage/FileStorage';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { AudioService } from '../../registry/contracts/AudioService';
import { InventoryService } from '../../registry/contracts/InventoryService';
import { LevelProgressionService } from '../../registry/contracts/LevelProgressionService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { PlayerCreation } from '../../registry/contracts/PlayerCreation';
import { ShopPackService } from '../../registry/contracts/ShopPackService';
import { appScope } from '../../registry/services';
import { GameAudio } from '../../services/audio/GameAudio';
import { WebAudioOutput } from '../../services/audio/WebAudioOutput';
import { settings } from '../../settings';
import { showToast } from '../../ui/overlays/toasts';

/** Signs in a guest and starts the services that the lab page needs. */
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
  const defaultInventory = () => defaultPlayerInventory(catalog);
  const onRefused = () => showToast('Refused');
  registerPlayers(appScope, {
    playerId,
    backend,
    storage: new FileStorage(backend.files),
    games: () => ({ isBlockedOpponent: () => false }),
    defaultInventory,
    generateUserName: () => `lab${nowMillis().toString(36)}`,
    logEvent: quiet,
  });
  const player = appScope.get(OwnPlayer);
  const inventory = appScope.register(
    InventoryService,
    new LiveInventory({
      player,
      documents,
      analytics,
      defaultInventory,
      onRefused,
    }),
  );
  appScope.register(ShopPackService, new Shop({ playerId, documents, catalog, inventory, analytics }));
  const levels = appScope.register(
    LevelProgressionService,
    new LiveProgression({
      documents,
      player,
      inventory,
      analytics,
      readFile: readDataFile,
      onLevelRefused: onRefused,
    }),
  );
  const { user } = await player.loadCurrentPlayer();
  if (user.id === '') await appScope.get(PlayerCreation).createPlayerFromDisplayName('', '');
  if (!player.currentPlayer.user.level) await levels.handleLevelUp(10);
}
