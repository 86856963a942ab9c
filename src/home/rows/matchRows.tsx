import { map } from 'rxjs';
import { MatchmakingService } from '../../registry/contracts/MatchmakingService';
import { service } from '../../registry/services';
import type { HomeRow, RowSource } from './HomeRow';
import { NewGameSearchCard } from './NewGameSearchCard';

/** Rows of random matches that are still waiting for an opponent. */
export const matchRows: RowSource = () =>
  service(MatchmakingService).openMatchList.pipe(
    map((matches) =>
      matches.map(
        ({ id }): HomeRow => ({ key: id, list: 'theirs', rank: 'news', view: <NewGameSearchCard /> }),
      ),
    ),
  );
