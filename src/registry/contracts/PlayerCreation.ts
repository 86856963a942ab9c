import type { Observable } from 'rxjs';
import type { PlayerRecord } from '../../records/PlayerRecord';
import { serviceKey } from '../Registry';
import type { PlayerSearchResult } from './PlayerSearch';

/** Makes a player of whoever has signed in, under a name that nobody else has. */
export interface PlayerCreation {
  createPlayerFromDisplayName(displayName: string, photo: string): Promise<PlayerRecord>;
  createPlayer(userName: string, displayName: string, photo: string): Promise<PlayerRecord>;
  generateAvailableUserName(): Promise<string>;
  /** Another player of this name, or the empty record. Fails when that can't be found out. */
  findNamesake(name: string): Promise<PlayerRecord>;
  /** The same while the name is typed: the answers come in `playerNameCheckResults`. */
  checkPlayerName(text: string): void;
  readonly playerNameCheckResults: Observable<PlayerSearchResult>;
}
export const PlayerCreation = serviceKey<PlayerCreation>('PlayerCreation');
