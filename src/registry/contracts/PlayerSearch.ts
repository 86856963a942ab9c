import type { Observable } from 'rxjs';
import type { PlayerRecord } from '../../records/PlayerRecord';
import { serviceKey } from '../Registry';

export type PlayerSearchStatus =
  'none' | 'searching' | 'invalidSearchTerm' | 'playerExists' | 'playerDoesNotExists';

export interface PlayerSearchResult {
  readonly query: string;
  readonly status: PlayerSearchStatus;
  /** Explains why the text can't be a name; "" if it can. */
  readonly message: string;
  readonly players: readonly PlayerRecord[];
}

/** Finds possible opponents while a name is being typed. */
export interface PlayerSearch {
  setPlayerSearchQuery(text: string): void;
  clearPlayerSearchQuery(): void;
  readonly playerSearchResults: Observable<PlayerSearchResult>;
}
export const PlayerSearch = serviceKey<PlayerSearch>('PlayerSearch');
