import type { GameModel } from '../data/games/GameModel';
import { errorText } from '../records/Result';
import { AdService } from '../registry/contracts/AdService';
import { GamesService } from '../registry/contracts/GamesService';
import { InAppNotificationService } from '../registry/contracts/InAppNotificationService';
import { service } from '../registry/services';
import { openGame } from '../services/games/gameNavigation';
import { Bloc } from '../state/Bloc';
import { showToast } from '../ui/overlays/toasts';
import { archivedKey, type HomeRow } from './rows/HomeRow';
import { type FollowedRows, followRows } from './rows/rowSources';

/** Content of the lists on the home screen. */
export interface HomeData {
  /** Includes a game that was just archived, so that its row can animate out. */
  readonly activeGames: readonly GameModel[];
  readonly archivedGames: readonly GameModel[];
  /** Rows of groups and everything else in the list, as far as loaded. */
  readonly otherRows: readonly HomeRow[];
  /** False while rows are still loading. */
  readonly isComplete: boolean;
}

export interface HomeState {
  /** Undefined until the games are loaded. */
  readonly data?: HomeData;
  /** Why the games can't be loaded. */
  readonly failure?: string;
}

export type HomeEvent =
  | { readonly type: 'GamesChangedEvent'; readonly games: readonly GameModel[] }
  | { readonly type: 'RowsChangedEvent'; readonly followed: FollowedRows }
  | { readonly type: 'GamesFailedEvent'; readonly error: unknown }
  | { readonly type: 'OpenGameEvent'; readonly game: GameModel }
  | { readonly type: 'ArchiveGameEvent'; readonly game: GameModel }
  | { readonly type: 'ArchiveGamesEvent'; readonly games: readonly GameModel[] };

/** Milliseconds for which the row of an archived game animates out. */
export const leaveTime = 400;
/** Milliseconds before a popup may open, so that the player sees home first. */
const greetingDelay = 600;

/** The home screen's games and other rows, updated live. */
export class HomeBloc extends Bloc<HomeEvent, HomeState> {
  /** Includes the games whose rows are animating out. */
  private shown: readonly GameModel[] = [];
  private active: readonly GameModel[] = [];
  private archived: readonly GameModel[] = [];
  private followed: FollowedRows = { rows: [], isComplete: false };
  /** Rows of groups that were just archived, while they animate out. */
  private leaving: readonly HomeRow[] = [];

  /** `returning` is true if the player comes back from a game. */
  constructor(returning: boolean) {
    super({});
    this.resources.add(
      service(GamesService).gameList.subscribe({
        next: (games) => this.add({ type: 'GamesChangedEvent', games }),
        error: (error: unknown) => this.add({ type: 'GamesFailedEvent', error }),
      }),
    );
    this.resources.add(
      followRows().subscribe((followed) => this.add({ type: 'RowsChangedEvent', followed })),
    );
    service(InAppNotificationService).enableBanners();
    void service(AdService).startAdService();
    void service(AdService).requestAdConsent();
    this.resources.after(greetingDelay, () => void this.greet(returning).catch(console.error));
  }

  protected handle(event: HomeEvent): void | Promise<void> {
    switch (event.type) {
      case 'GamesChangedEvent':
        this.takeGames(event.games);
        break;
      case 'RowsChangedEvent':
        this.takeRows(event.followed);
        break;
      case 'GamesFailedEvent':
        this.emit({ failure: errorText(event.error) });
        break;
      case 'OpenGameEvent':
        openGame(event.game);
        break;
      case 'ArchiveGameEvent':
        return this.archive([event.game]);
      case 'ArchiveGamesEvent':
        return this.archive(event.games);
    }
  }

  private async greet(returning: boolean): Promise<void> {
    await service(AdService).requestTracking();
    const { offerPopup } = await import('./popups/offerPopup');
    const archive = (games: readonly GameModel[]) => this.add({ type: 'ArchiveGamesEvent', games });
    await offerPopup({ returning, archive }, () => this.closed);
  }

  private async archive(games: readonly GameModel[]): Promise<void> {
    if (!(await service(GamesService).archiveGames(games))) showToast('That could not be archived.');
  }

  private takeGames(games: readonly GameModel[]): void {
    this.active = games.filter((game) => !game.isGameArchivedByMe);
    this.archived = games.filter((game) => game.isGameArchivedByMe);
    const shown = withLeavingItems(this.shown, this.active, this.archived);
    if (shown.length > this.active.length) this.resources.after(leaveTime, () => this.publish(this.active));
    this.publish(shown);
  }

  private takeRows(followed: FollowedRows): void {
    const isArchived = ({ key }: HomeRow) => followed.rows.some((row) => row.key === archivedKey(key));
    const fresh = this.followed.rows
      .filter(isArchived)
      .map((row): HomeRow => ({ ...row, isWaiting: false, isLeaving: true }));
    this.followed = followed;
    this.leaving = [...this.leaving.filter(isArchived), ...fresh];
    if (fresh.length > 0) {
      this.resources.after(leaveTime, () => {
        this.leaving = this.leaving.filter((row) => !fresh.includes(row));
        this.publishRows();
      });
    }
    this.publishRows();
  }

  /** Until the games are loaded, the other rows wait for them. */
  private publishRows(): void {
    if (this.state.data) this.publish(this.shown);
  }

  private publish(activeGames: readonly GameModel[]): void {
    this.shown = activeGames;
    const { rows, isComplete } = this.followed;
    const otherRows = [...rows, ...this.leaving];
    this.emit({ data: { activeGames, archivedGames: this.archived, otherRows, isComplete } });
  }
}

/** Returns the active items, with those that were just archived at their old positions. */
export function withLeavingItems<Item>(
  before: readonly Item[],
  active: readonly Item[],
  archived: readonly Item[],
): readonly Item[] {
  const shown = [...active];
  for (const [place, item] of before.entries()) if (archived.includes(item)) shown.splice(place, 0, item);
  return shown;
}
