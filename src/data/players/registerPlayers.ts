import { map } from 'rxjs';
import type { Backend } from '../../backend/Backend';
import type { GamesService } from '../../registry/contracts/GamesService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { PlayerAvatars } from '../../registry/contracts/PlayerAvatars';
import { PlayerCreation } from '../../registry/contracts/PlayerCreation';
import { PlayerFriends } from '../../registry/contracts/PlayerFriends';
import { PlayerPresence } from '../../registry/contracts/PlayerPresence';
import { PlayerRestriction } from '../../registry/contracts/PlayerRestriction';
import { PlayerSearch } from '../../registry/contracts/PlayerSearch';
import { Players } from '../../registry/contracts/Players';
import type { StorageService } from '../../registry/contracts/StorageService';
import type { Registry } from '../../registry/Registry';
import { Avatars } from './Avatars';
import { FacebookFriends } from './FacebookFriends';
import { LiveOwnPlayer, type LogPlayerEvent } from './LiveOwnPlayer';
import { LivePlayerCreation, type PlayerCreationOptions } from './LivePlayerCreation';
import { LivePlayerSearch } from './LivePlayerSearch';
import { MetPlayers } from './MetPlayers';
import { OwnPresence } from './OwnPresence';
import { PlayerRepository } from './PlayerRepository';
import { Restriction } from './Restriction';

export interface PlayersOptions extends Pick<PlayerCreationOptions, 'defaultInventory' | 'generateUserName'> {
  readonly playerId: string;
  readonly backend: Pick<Backend, 'accounts' | 'documents' | 'presence' | 'functions'>;
  readonly storage: StorageService;
  /** A function, since the games service is registered after the players. */
  readonly games: () => Pick<GamesService, 'isBlockedOpponent'>;
  readonly logEvent: LogPlayerEvent;
}

/** Registers all services for the signed-in player and other players. */
export function registerPlayers(scope: Registry, options: PlayersOptions): void {
  const { playerId, backend, storage, games, defaultInventory, generateUserName } = options;
  const repository = new PlayerRepository(backend, playerId);
  const presence = new OwnPresence(repository, backend.presence.connected);
  const own = new LiveOwnPlayer(repository, storage, options.logEvent);
  const players = new MetPlayers(repository, own.currentPlayers);
  const userStream = (id: string) => players.playerStream(id).pipe(map(({ user }) => user));

  scope.register(PlayerPresence, presence);
  scope.register(OwnPlayer, own);
  scope.register(Players, players);
  scope.register(PlayerRestriction, new Restriction(own.currentPlayers));
  scope.register(PlayerAvatars, new Avatars(storage, playerId, userStream));
  scope.register(PlayerSearch, new LivePlayerSearch(backend.functions, playerId, games));
  scope.register(
    PlayerCreation,
    new LivePlayerCreation({ repository, own, players, defaultInventory, generateUserName }),
  );
  scope.register(PlayerFriends, new FacebookFriends(backend.functions, players, backend.accounts));
}
