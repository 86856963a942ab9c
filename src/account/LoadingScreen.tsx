import { useEffect } from 'react';
import { releaseLaunchSplash } from '../device/screen';
import { AppLoadingService } from '../registry/contracts/AppLoadingService';
import { service } from '../registry/services';
import { useBloc } from '../state/useBloc';
import { useLoaded } from '../state/useLoaded';
import { inTime, nextPaint } from '../state/waits';
import { LoadingSpinner } from '../ui/loading/LoadingSpinner';
import { SlowLoading } from '../ui/loading/SlowLoading';
import { useHolder } from '../ui/navigation/pageHooks';
import { firstPictures } from '../ui/pictures/firstPictures';
import { type PictureName, preloadPictures } from '../ui/pictures/picture';
import { LandingScreen } from './LandingScreen';
import { LoadingBloc } from './LoadingBloc';
import styles from './LoadingScreen.module.css';
import { SignInBloc } from './SignInBloc';
import { TownBackdrop } from './TownBackdrop';

/** Shows how far loading has come, offers the sign-in, and opens the next page. */
export default function LoadingScreen() {
  const loading = useHolder(() => new LoadingBloc());
  const signIn = useHolder(() => new SignInBloc());
  const state = useBloc(loading);
  const hasPictures = useLoaded(showFirstPictures);

  useEffect(() => {
    if (!hasPictures || state.type !== 'StageNavigateState') return;
    service(AppLoadingService)
      .openOutcome(state.update)
      .catch((error) => console.error('The next screen cannot be opened', error));
  }, [hasPictures, state]);

  return (
    <TownBackdrop>
      {state.type === 'SignUpScreenState' ? (
        <LandingScreen
          onSignIn={(type) => {
            signIn.add({ type });
            loading.add({ type: 'SigningUpEvent' });
          }}
        />
      ) : (
        <div className={styles.waiting}>
          <LoadingSpinner caption={state.text} />
          {state.type === 'LoadingTextState' && !state.isSigningIn && <SlowLoading />}
        </div>
      )}
    </TownBackdrop>
  );
}

/** Milliseconds. After this time the screen shows even if a picture is still missing. */
const pictureTimeout = 4000;

/** Loads the first pictures. Until they are there, the launch picture stays. */
async function showFirstPictures(): Promise<true> {
  const names = Object.keys(firstPictures) as PictureName[];
  const pictures = preloadPictures(names.filter((name) => matchMedia(firstPictures[name] ?? '').matches));
  await inTime(pictureTimeout, pictures);
  // Browsers may fade the launch picture out while they are still painting this page for the first time.
  await nextPaint();
  releaseLaunchSplash();
  return true;
}
