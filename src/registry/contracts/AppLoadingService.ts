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

/** What the link that opened the game invites to. */
export type StartInvitation =
  | { readonly kind: 'gameInvite'; readonly player: PlayerRecord }
  | { readonly kind: 'groupInvite'; readonly groupId: string };

export interface LoadingStageUpdate {
  readonly stage: LoadingStage;
  /** The player signed in during this run instead of coming back signed in. */
  readonly signedInThisRun: boolean;
  /** The empty record until it is known. */
  readonly player: PlayerRecord;
  readonly invitation?: StartInvitation;
  /** The link that opened the game invites to nothing that exists. */
  readonly brokenInvitation?: boolean;
  /** The game that the tapped push message is about; never together with an invitation. */
  readonly pushOpenedGame?: { readonly gameId: string };
  /** Reading or creating the profile failed and is being tried again. */
  readonly retrying?: boolean;
}

/** Leads from the start of the game, or from a sign-in, to the first real screen. */
export interface AppLoadingService {
  /** The latest stage first. */
  readonly stages: Observable<LoadingStageUpdate>;
  readonly latest: LoadingStageUpdate;
  /**
   * Where this player is to go: the next or latest of forceUpdate, banned, suspended, createProfileFailed,
   * ftue and home. Whoever shows something meanwhile waits for it before letting the player go on.
   */
  outcome(): Promise<LoadingStageUpdate>;
  /** Opens the screen or popup that belongs to an outcome. */
  openOutcome(update: LoadingStageUpdate): Promise<void>;
  startAuthentication(): void;
  /** Starts over, on the loading screen: after signing out, or when the player was banned or suspended. */
  restartLoading(): void;
}
export const AppLoadingService = serviceKey<AppLoadingService>('AppLoadingService');
