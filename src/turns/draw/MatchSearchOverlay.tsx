import { useEffect, useRef } from 'react';
import { timer } from 'rxjs';
import { PlayerPhoto } from '../../profile/PlayerPhoto';
import { IconAvatar } from '../../profile/SpecialAvatars';
import { InAppNotificationService } from '../../registry/contracts/InAppNotificationService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { goHomeFromGame } from '../../services/home/homeNavigation';
import { useBloc } from '../../state/useBloc';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { ScreenBackground } from '../../ui/frame/ScreenBackground';
import { appNavigator } from '../../ui/navigation/Navigator';
import { useCover } from '../../ui/overlays/useCover';
import { picture } from '../../ui/pictures/picture';
import { playSound } from '../../ui/playSound';
import { MatchFound } from './MatchFound';
import styles from './MatchSearchOverlay.module.css';
import type { OpponentSearch } from './OpponentSearch';

const firstSound = 1500;
const soundEvery = 500;

/** Covers the drawing page of a random match after the drawing was sent. */
export function MatchSearchOverlay({ search }: { readonly search: OpponentSearch }) {
  const state = useBloc(search);
  const isFound = useRef(false);
  isFound.current = state.type === 'matchFound';
  useEffect(() => {
    const banners = service(InAppNotificationService);
    banners.clearPendingBanners();
    banners.dismissBanner();
    return () => {
      // This screen has already shown that the opponent has sent a drawing.
      if (isFound.current) banners.clearPendingBanners();
      banners.showPendingBanner();
    };
  }, []);
  if (state.type !== 'matchFound') return <Searching isLong={state.type === 'matchNotFound'} />;
  const { game, drawing } = state;
  return <MatchFound game={game} onGuess={() => void appNavigator.replace('/guess', [game, drawing])} />;
}

function Searching({ isLong }: { readonly isLong: boolean }) {
  useEffect(() => {
    const ticks = timer(firstSound, soundEvery).subscribe(() => playSound('audio/random_match.mp3'));
    return () => ticks.unsubscribe();
  }, []);

  return (
    <ScreenBackground ref={useCover()} className={styles.overlay}>
      <img className={styles.artist} src={picture('artist_img')} alt="" data-aside={isLong || undefined} />
      <div className={styles.sent}>
        <img src={picture('game_over_tick')} alt="" />
        You Sent a Drawing!
      </div>
      <Orbit />
      <div className={styles.news} role="status">
        <h2>Finding you a match..</h2>
        {isLong && (
          <div className={styles.panel}>
            <h2>Waiting for too long?</h2>
            <p>We will notify once the opponent is ready!</p>
            <DepthButton label="OKAY" width="100%" height={47} fontSize={24} onTap={goHomeFromGame} />
          </div>
        )}
      </div>
    </ScreenBackground>
  );
}

function Orbit() {
  const { playerId } = service(OwnPlayer);
  return (
    <div className={styles.orbit}>
      <i />
      <i />
      <i />
      <span className={styles.versus}>VS</span>
      <span className={styles.arm}>
        <span>
          <PlayerPhoto playerId={playerId} size={40} />
        </span>
      </span>
      <span className={styles.arm}>
        <span>
          <IconAvatar size={40} />
        </span>
      </span>
    </div>
  );
}
