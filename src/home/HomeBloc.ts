import type { GameModel } from '../data/games/GameModel';
import { errorText } from '../records/Result';
import { AdService } from '../registry/contracts/AdService';
import { GamesService } from '../registry/contracts/GamesService';
import { InAppNotificationService } from '../registry/contracts/InAppNotificationService';
import { service } from '../registry/services';
import { openGame } from '../services/games/gameNavigation';
import { homeReturns } from '../services/home/homeNavigation';
import { Bloc } from '../state/Bloc';
import { showToast } from '../ui/overlays/toasts';
import { gameRows } from './rows/gameRows';
import { archivedKey, type HomeRow } from './rows/HomeRow';
import { type FollowedRows, followRows } from './rows/rowSources';

/** Content of the lists on the home screen. */
interface HomeData {
  /** Games, groups and everything else, as far as loaded. Includes rows that were just archived and animate out. */
  readonly rows: readonly HomeRow[];
  readonly archivedGames: readonly GameModel[];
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
const leaveTime = 400;
/** Milliseconds before a popup may open, so that the player sees home first. */
const greetingDelay = 600;

/** The home screen's games and other rows, updated live. */
export class HomeBloc extends Bloc<HomeEvent, HomeState> {
  /** Undefined until the games are loaded. */
  private gameRows: readonly HomeRow[] | undefined;
  private archivedGames: readonly GameModel[] = [];
  private followed: FollowedRows = { rows: [], isComplete: false };
  private rows: readonly HomeRow[] = [];
  /** Rows that were just archived, while they animate out. */
  private leaving: readonly HomeRow[] = [];
  private visits = 0;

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
    this.resources.add(homeReturns.subscribe((again) => this.greetLater(again)));
    this.greetLater(returning);
  }

  protected handle(event: HomeEvent): void | Promise<void> {
    switch (event.type) {
      case 'GamesChangedEvent':
        this.gameRows = gameRows(event.games, this);
        this.archivedGames = event.games.filter((game) => game.isGameArchivedByMe);
        this.takeRows();
        break;
      case 'RowsChangedEvent':
        this.followed = event.followed;
        this.takeRows();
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

  /** Offers a popup at each visit, instead of what is still left from the one before. */
  private greetLater(returning: boolean): void {
    const visit = ++this.visits;
    const isOver = () => this.closed || visit !== this.visits;
    this.resources.after(greetingDelay, () => void this.greet(returning, isOver).catch(console.error));
  }

  private async greet(returning: boolean, isOver: () => boolean): Promise<void> {
    await service(AdService).requestTracking();
    const { offerPopup } = await import('./popups/offerPopup');
    const archive = (games: readonly GameModel[]) => this.add({ type: 'ArchiveGamesEvent', games });
    if (!isOver()) await offerPopup({ returning, archive }, isOver);
  }

  private async archive(games: readonly GameModel[]): Promise<void> {
    if (!(await service(GamesService).archiveGames(games))) showToast('That could not be archived.');
  }

  /** Until the games are loaded, the other rows wait for them. */
  private takeRows(): void {
    if (!this.gameRows) return;
    const rows = [...this.gameRows, ...this.followed.rows];
    const keys = new Set(rows.map(({ key }) => key));
    const isArchived = ({ key }: HomeRow) => keys.has(archivedKey(key));
    const fresh = this.rows
      .filter(isArchived)
      .map((row): HomeRow => ({ ...row, isWaiting: false, isLeaving: true }));
    this.rows = rows;
    this.leaving = [...this.leaving.filter(isArchived), ...fresh];
    if (fresh.length > 0) {
      this.resources.after(leaveTime, () => {
        this.leaving = this.leaving.filter((row) => !fresh.includes(row));
        this.publish();
      });
    }
    this.publish();
  }

  private publish(): void {
    const { archivedGames, followed } = this;
    const rows = [...this.rows, ...this.leaving];
    this.emit({ data: { rows, archivedGames, isComplete: followed.isComplete } });
  }
}
