import { Capacitor } from '@capacitor/core';
import { TrackingEvent } from '../records/tracking';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import {
  AppLoadingService,
  type LoadingStage,
  type LoadingStageUpdate,
} from '../registry/contracts/AppLoadingService';
import { Backend } from '../registry/contracts/Backend';
import { service } from '../registry/services';
import { troubleText } from '../services/account/troubleText';
import { Bloc } from '../state/Bloc';

export type LoadingEvent =
  | { readonly type: 'StageReachedEvent'; readonly update: LoadingStageUpdate }
  /** The player has tapped a sign-in button. */
  | { readonly type: 'SigningUpEvent' };

export type LoadingState =
  /** While `isSigningIn`, the player may be on the page of Facebook or another provider for as long as they like. */
  | { readonly type: 'LoadingTextState'; readonly text: string; readonly isSigningIn?: boolean }
  | { readonly type: 'SignUpScreenState'; readonly text: string }
  /** The loading screen opens the page or popup that belongs to this stage. */
  | { readonly type: 'StageNavigateState'; readonly text: string; readonly update: LoadingStageUpdate };

const waitingTexts: Readonly<Partial<Record<LoadingStage, string>>> = {
  authenticating: 'Setting up canvas ...',
  authenticated: 'Preparing palette ...',
  checkingProfile: 'Preparing palette ...',
  preloadChecks: 'Loading Games ...',
  createProfileFailed: 'Creating profile ...',
};

/** New players see the tutorial's first page while loading continues in the background. */
const leadsToTutorial = ({ stage, signedInThisRun }: LoadingStageUpdate): boolean =>
  stage === 'createProfile' || stage === 'ftue' || (stage === 'checkingProfile' && signedInThisRun);

/** Returns what the loading screen shows at a stage. */
export function loadingStateOf(update: LoadingStageUpdate): LoadingState {
  const { stage } = update;
  if (stage === 'unauthenticated') return { type: 'SignUpScreenState', text: 'Setting up canvas ...' };
  const trouble = troubleText(update);
  if (trouble) return { type: 'LoadingTextState', text: trouble };
  const text = waitingTexts[stage] ?? 'Loading ...';
  if (leadsToTutorial(update)) {
    return { type: 'StageNavigateState', text: 'Loading ...', update: { ...update, stage: 'ftue' } };
  }
  const isWaiting = stage in waitingTexts && stage !== 'createProfileFailed';
  return isWaiting ? { type: 'LoadingTextState', text } : { type: 'StageNavigateState', text, update };
}

/** State of the loading screen, until another page opens. */
export class LoadingBloc extends Bloc<LoadingEvent, LoadingState> {
  constructor() {
    super({ type: 'LoadingTextState', text: 'Loading ...' });
  }

  begin(): void {
    this.resources.add(
      service(AppLoadingService).stages.subscribe((update) =>
        this.add({ type: 'StageReachedEvent', update }),
      ),
    );
  }

  protected handle(event: LoadingEvent): void | Promise<void> {
    const analytics = service(AppAnalytics);
    if (event.type === 'SigningUpEvent') {
      analytics.logEvent(TrackingEvent.appLoading, { stage: 'signing_up' });
      this.emit({ type: 'LoadingTextState', text: 'Setting up canvas ...', isSigningIn: true });
      return;
    }
    // The next page has opened and handles the later stages itself.
    if (this.state.type === 'StageNavigateState' && ['ftue', 'home'].includes(this.state.update.stage)) {
      return;
    }
    const state = loadingStateOf(event.update);
    this.emit(state);
    if (state.type !== 'SignUpScreenState') return;
    analytics.logEvent(TrackingEvent.signupScreen);
    analytics.logBackendAnalyticsEvent('signup_screen');
    return askForNotifications();
  }
}

/** Only phones ask here. In a browser the player is asked only after choosing notifications. */
async function askForNotifications(): Promise<void> {
  if (!Capacitor.isNativePlatform()) return;
  const permission = await service(Backend).messages.requestPermission();
  service(AppAnalytics).logEvent(TrackingEvent.notifPermissionPopup, { result: permission === 'granted' });
}
