import type { Observable } from 'rxjs';
import type { PlayerRecord } from '../../records/PlayerRecord';
import { serviceKey } from '../Registry';
import type { PlayerSearchResult } from './PlayerSearch';

/** Creates a player for a new account, with a name that no other player has. */
export interface PlayerCreation {
  createPlayerFromDisplayName(displayName: string, photo: string): Promise<PlayerRecord>;
  createPlayer(userName: string, displayName: string, photo: string): Promise<PlayerRecord>;
  generateAvailableUserName(): Promise<string>;
  /** Returns another player with this name, or the empty record. Fails if that can't be checked. */
  findNamesake(name: string): Promise<PlayerRecord>;
  /** Checks a name while it is being typed. Results arrive in `playerNameCheckResults`. */
  checkPlayerName(text: string): void;
  readonly playerNameCheckResults: Observable<PlayerSearchResult>;
}
export const PlayerCreation = serviceKey<PlayerCreation>('PlayerCreation');
