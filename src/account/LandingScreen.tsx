import { Capacitor } from '@capacitor/core';
import { settings } from '../settings';
import { SoundButton } from '../ui/buttons/SoundButton';
import { showWebPage } from '../ui/frame/InAppWebPage';
import { picture } from '../ui/pictures/picture';
import styles from './LandingScreen.module.css';
import type { SignInEvent } from './SignInBloc';

/** The sign-in buttons, shown to signed-out players. */
export function LandingScreen({ onSignIn }: { onSignIn: (event: SignInEvent['type']) => void }) {
  const hasApple = settings.signIn.apple && Capacitor.getPlatform() !== 'android';
  return (
    <>
      <img className={styles.toys} src={picture('landing_toys')} alt="" />
      <div className={styles.ways}>
        {settings.signIn.facebook && (
          <>
            <img className={styles.gift} src={picture('gift_graphic')} alt="" />
            <SoundButton
              className={`${styles.provider} ${styles.facebook}`}
              onTap={() => onSignIn('FacebookSignInEvent')}
            >
              <img src={picture('facebook_logo')} alt="" />
              Play with Friends
            </SoundButton>
          </>
        )}
        {hasApple && (
          <SoundButton
            className={`${styles.provider} ${styles.apple}`}
            onTap={() => onSignIn('AppleSignInEvent')}
          >
            <img src={picture('apple_logo')} alt="" />
            Sign in with Apple
          </SoundButton>
        )}
        <SoundButton
          className={`${styles.guest} ${hasApple ? '' : styles.wide}`}
          onTap={() => onSignIn('GuestSignInEvent')}
        >
          Play as Guest
        </SoundButton>
      </div>
      <p className={styles.consent}>
        <span>
          By continuing to play, you agree to Korvanta's{' '}
          <LegalLink page="terms-of-service" title="Terms of Service" /> and acknowledge that Korvanta's{' '}
          <LegalLink page="privacy-policy" title="Privacy Policy" /> applies.
        </span>
      </p>
    </>
  );
}

function LegalLink({ page, title }: { page: string; title: string }) {
  return (
    <button type="button" onClick={() => void showWebPage(`${settings.siteHost}/${page}.html`, title)}>
      {title}
    </button>
  );
}
