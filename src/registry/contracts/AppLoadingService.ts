import type { Observable } from 'rxjs';
import type { PlayerRecord } from '../../records/PlayerRecord';
import { serviceKey } from '../Registry';

export type LoadingStage =
  | 'authenticating'
  | 'unauthenticated'
  | 'authenticated'
  | 'forceUpdate'
  | 'checkingProfile'
  | 'createProfile'
  | 'createProfileFailed'
  | 'suspended'
  | 'ftue'
  | 'preloadChecks'
  | 'home'
  | 'banned';

/** Invitation in the link that opened the game. 'broken' if the player or group doesn't exist. */
export type StartInvitation =
  | 'broken'
  | { readonly kind: 'gameInvite'; readonly player: PlayerRecord }
  | { readonly kind: 'groupInvite'; readonly groupId: string };

export interface LoadingStageUpdate {
  readonly stage: LoadingStage;
  /** True if the player signed in during this run, false if they were signed in before. */
  readonly signedInThisRun: boolean;
  /** The empty record until the player is known. */
  readonly player: PlayerRecord;
  readonly invitation?: StartInvitation;
  /** The game of the tapped push message. Never set together with an invitation. */
  readonly pushOpenedGame?: { readonly gameId: string };
  /** True while reading or creating the profile has failed and is retried. */
  readonly retrying?: boolean;
  /** True once loading takes long. The connection may be slow or lost. */
  readonly isLate?: boolean;
}

/** Runs the steps from the start of the app, or from a sign-in, to the first real screen. */
export interface AppLoadingService {
  /** Emits the current stage, then every change. */
  readonly stages: Observable<LoadingStageUpdate>;
  readonly latest: LoadingStageUpdate;
  /**
   * Returns the final stage: forceUpdate, banned, suspended, createProfileFailed, ftue or home. Waits for it if
   * loading isn't finished. Screens that show meanwhile await it before the player can go on.
   */
  outcome(): Promise<LoadingStageUpdate>;
  /** Opens the screen or popup for a final stage. */
  openOutcome(update: LoadingStageUpdate): Promise<void>;
  startAuthentication(): void;
  /** Starts again with the loading screen, after a sign-out or when the player was banned or suspended. */
  restartLoading(): void;
}
export const AppLoadingService = serviceKey<AppLoadingService>('AppLoadingService');
