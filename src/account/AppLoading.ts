import {
  BehaviorSubject,
  filter,
  firstValueFrom,
  type Observable,
  type Subscription,
  take,
  takeWhile,
} from 'rxjs';
import type { Backend } from '../backend/Backend';
import type { AuthUser } from '../records/AuthUser';
import {
  emptyPlayerRecord,
  hasLevel,
  hasSameBans,
  isBanned,
  isEmptyPlayer,
  isSuspended,
  type PlayerRecord,
} from '../records/PlayerRecord';
import { TrackingEvent } from '../records/tracking';
import type { AppAnalytics } from '../registry/contracts/AppAnalytics';
import type {
  AppLoadingService,
  LoadingStage,
  LoadingStageUpdate,
} from '../registry/contracts/AppLoadingService';
import type { AuthSessionService } from '../registry/contracts/AuthSessionService';
import type { OwnPlayer } from '../registry/contracts/OwnPlayer';
import type { PlayerCreation } from '../registry/contracts/PlayerCreation';
import type { Players } from '../registry/contracts/Players';
import type { UserServicesReady } from '../registry/contracts/UserServicesReady';
import { Disposer, type Release } from '../state/Disposer';
import { readInvitation } from './readInvitation';

/** Names of the stages in the analytics. */
const stageTexts: Readonly<Partial<Record<LoadingStage, string>>> = {
  checkingProfile: 'checkUserProfile',
  createProfile: 'createUserProfile',
  createProfileFailed: 'editUserProfile',
};

const outcomes: readonly LoadingStage[] = [
  'forceUpdate',
  'banned',
  'suspended',
  'createProfileFailed',
  'ftue',
  'home',
];
const retryMillis = 2500;
/**
 * Stages without a message of their own. After `explanationDelay` milliseconds the player is told that the game is
 * still trying.
 */
const silentStages: readonly LoadingStage[] = ['authenticated', 'checkingProfile', 'preloadChecks'];
const explanationDelay = 6000;
/** After this many failures the player is asked to choose a name. */
const creationAttempts = 3;

type Outcome = Omit<LoadingStageUpdate, 'signedInThisRun' | 'player'>;

export interface AppLoadingOptions {
  readonly session: AuthSessionService;
  readonly ready: UserServicesReady;
  // Services of the signed-in player. Available after `ready`.
  readonly ownPlayer: () => OwnPlayer;
  readonly players: () => Players;
  readonly creation: () => PlayerCreation;
  readonly analytics: AppAnalytics;
  readonly messages: Backend['messages'];
  readonly isForceUpdateRequired: () => Promise<boolean>;
  /** Returns the link of an invitation that waits to be followed. Later calls return undefined. */
  readonly takeInvitation: () => URL | undefined;
  /**
   * True if this player has finished the practice game, but has never seen home because the game was closed before
   * that.
   */
  readonly hasPractised: (playerId: string) => boolean;
  readonly isAccountPageOpen: () => boolean;
  readonly openOutcome: (update: LoadingStageUpdate) => Promise<void>;
  readonly showLoadingScreen: () => void;
}

/** Runs the same steps after every start, sign-in and sign-out, and publishes them as stages. */
export class AppLoading implements AppLoadingService {
  private readonly resources = new Disposer();
  private readonly updates: BehaviorSubject<LoadingStageUpdate>;
  private signedInThisRun = false;
  /** Increased with each start and each change of the user. Steps that belong to an older run stop. */
  private run = 0;
  private followedId = '';
  private stopWaiting: Release | undefined;
  private isLate = false;
  private userSubscription: Subscription | undefined;
  private playerSubscription: Subscription | undefined;

  readonly stages: Observable<LoadingStageUpdate>;

  constructor(private readonly options: AppLoadingOptions) {
    this.updates = new BehaviorSubject<LoadingStageUpdate>({
      stage: 'authenticating',
      signedInThisRun: false,
      player: emptyPlayerRecord,
    });
    this.stages = this.updates.asObservable();
    this.resources.add(() => this.stop());
    this.startAuthentication();
  }

  close(): void {
    this.resources.dispose();
    this.updates.complete();
  }

  get latest(): LoadingStageUpdate {
    return this.updates.value;
  }

  outcome(): Promise<LoadingStageUpdate> {
    return firstValueFrom(this.updates.pipe(filter(({ stage }) => outcomes.includes(stage))));
  }

  openOutcome(update: LoadingStageUpdate): Promise<void> {
    return this.options.openOutcome(update);
  }

  startAuthentication(): void {
    this.stop();
    this.enter('authenticating');
    this.signedInThisRun = false;
    this.followedId = '';
    this.userSubscription = this.options.session.users.subscribe((user) => this.onAuthUserChanged(user));
  }

  restartLoading(): void {
    this.startAuthentication();
    this.options.showLoadingScreen();
  }

  private stop(): void {
    this.run += 1;
    this.userSubscription?.unsubscribe();
    this.playerSubscription?.unsubscribe();
  }

  private onAuthUserChanged(user: AuthUser): void {
    // The accounts stream may emit the same user again, for example with a new name.
    if (user.uid !== '' && user.uid === this.followedId) return;
    // Signed out while playing, so start again. A tab that has slept may only hear who signed in since then.
    if (this.followedId !== '') {
      this.restartLoading();
      return;
    }
    this.followedId = user.uid;
    this.playerSubscription?.unsubscribe();
    this.run += 1;
    if (user.uid === '') {
      this.signedInThisRun = true;
      this.enter('unauthenticated');
      return;
    }
    this.enter('authenticated');
    this.loadPlayer(user, this.run).catch((error) => console.error('The game cannot be opened', error));
  }

  private async loadPlayer(user: AuthUser, run: number): Promise<void> {
    await this.options.ready.whenReady(user.uid);
    if (run !== this.run) return;
    const own = this.options.ownPlayer();
    this.enter('checkingProfile');
    let player = await this.tryUntilDone(run, () => own.loadCurrentPlayer());
    if (run !== this.run) return;
    if (player && isEmptyPlayer(player)) {
      this.enter('createProfile');
      const { displayName = '', photoUrl = '' } = user;
      const create = () => this.options.creation().createPlayerFromDisplayName(displayName, photoUrl);
      player = await this.tryUntilDone(run, create, creationAttempts);
    }
    if (run !== this.run) return;
    if (player && !isEmptyPlayer(player)) return this.runPreloadChecks(player, run);
    this.enter('createProfileFailed');
    // The player now chooses a name. Continue when the new record arrives.
    this.playerSubscription = own.currentPlayers
      .pipe(take(1))
      .subscribe((created) => void this.runPreloadChecks(created, run));
  }

  private async runPreloadChecks(player: PlayerRecord, run: number): Promise<void> {
    this.enter('preloadChecks', { player });
    void this.reportNotificationPermission();
    const update = await this.findOutcome(player);
    if (run !== this.run) return;
    if (update.stage === 'home') this.emit({ ...update, player });
    else this.enter(update.stage, { player });
    this.track('home');
    this.watchBans(player, run);
  }

  private async findOutcome(player: PlayerRecord): Promise<Outcome> {
    if (await this.options.isForceUpdateRequired()) return { stage: 'forceUpdate' };
    if (isBanned(player)) return { stage: 'banned' };
    if (isSuspended(player)) return { stage: 'suspended' };
    // New players follow their invitation after the practice game.
    if (!hasLevel(player)) return { stage: this.options.hasPractised(player.user.id) ? 'home' : 'ftue' };
    const link = this.options.takeInvitation();
    const invitation = await readInvitation(link, this.options.ownPlayer(), this.options.players());
    if (invitation) return { stage: 'home', invitation };
    return { stage: 'home', pushOpenedGame: await this.readPushOpenedGame() };
  }

  private async readPushOpenedGame(): Promise<LoadingStageUpdate['pushOpenedGame']> {
    try {
      const gameId = (await this.options.messages.initialMessage())?.data.gameId;
      return gameId ? { gameId } : undefined;
    } catch (error) {
      console.error('The message that opened the game cannot be read', error);
      return undefined;
    }
  }

  /** Restarts loading when a player is banned or suspended while playing, or when that ends. */
  private watchBans(checked: PlayerRecord, run: number): void {
    if (this.latest.stage === 'forceUpdate') return;
    this.playerSubscription?.unsubscribe();
    this.playerSubscription = this.options
      .ownPlayer()
      .currentPlayers.pipe(takeWhile(() => run === this.run))
      .subscribe((player) => {
        // The account page restarts the game itself, after the player has read it.
        if (!hasSameBans(player, checked) && !this.options.isAccountPageOpen()) this.restartLoading();
      });
  }

  /**
   * Repeats a step until it succeeds and tells the player about it. Returns undefined if another run has started or
   * all attempts have failed.
   */
  private async tryUntilDone<Value>(
    run: number,
    step: () => Promise<Value>,
    attempts = Number.POSITIVE_INFINITY,
  ): Promise<Value | undefined> {
    for (let attempt = 1; run === this.run; attempt++) {
      try {
        return await step();
      } catch (error) {
        console.error('The profile cannot be loaded', error);
        if (attempt >= attempts) return undefined;
      }
      if (run !== this.run) return undefined;
      this.emit({ ...this.latest, retrying: true });
      await new Promise<void>((resolve) => this.resources.after(retryMillis, resolve));
    }
    return undefined;
  }

  private async reportNotificationPermission(): Promise<void> {
    try {
      const enabled = (await this.options.messages.permission()) === 'granted';
      this.options.analytics.logEvent(TrackingEvent.notificationPermission, { enabled });
    } catch (error) {
      console.warn('The notification permission could not be read', error);
    }
  }

  private enter(stage: LoadingStage, details: Partial<LoadingStageUpdate> = {}): void {
    this.track(stageTexts[stage] ?? stage);
    this.emit({ player: emptyPlayerRecord, ...details, stage });
  }

  private emit(update: Omit<LoadingStageUpdate, 'signedInThisRun'>): void {
    if (this.resources.disposed) return;
    const { signedInThisRun } = this;
    if (silentStages.includes(update.stage)) {
      this.stopWaiting ??= this.resources.after(explanationDelay, () => {
        this.isLate = true;
        this.emit(this.latest);
      });
      this.updates.next({ ...update, signedInThisRun, ...(this.isLate && { isLate: true }) });
      return;
    }
    this.stopWaiting?.();
    this.stopWaiting = undefined;
    this.isLate = false;
    this.updates.next({ ...update, signedInThisRun });
  }

  private track(stage: string): void {
    this.options.analytics.logEvent(TrackingEvent.appLoading, { stage });
  }
}
