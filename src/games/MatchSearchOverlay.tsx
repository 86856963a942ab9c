import { type ReactNode, useEffect } from 'react';
import type { GameModel } from '../data/games/GameModel';
import { PlayerPhoto } from '../profile/PlayerPhoto';
import { IconAvatar } from '../profile/SpecialAvatars';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { service } from '../registry/services';
import { goHome, HomeTab } from '../services/games/gameNavigation';
import { useBloc } from '../state/useBloc';
import { DepthButton } from '../ui/buttons/DepthButton';
import { ScreenBackground } from '../ui/frame/ScreenBackground';
import { useCover } from '../ui/overlays/useCover';
import { picture } from '../ui/pictures/picture';
import { playSound } from '../ui/playSound';
import { ellipsize } from '../ui/text';
import styles from './MatchSearchOverlay.module.css';

/** How the search for somebody to play with stands, once the drawing is on its way. */
export type MatchSearch =
  | { readonly type: 'findOpponent' }
  | { readonly type: 'matchNotFound' }
  | { readonly type: 'matchFound'; readonly game: GameModel; readonly onGuess: () => void };

const longestName = 20;
const soundPause = 1000;
const soundEvery = 500;

/** Covers the drawing page of a random match from the send on. */
export function MatchSearchOverlay({ search }: { search: MatchSearch }) {
  const searching = search.type === 'findOpponent' || search.type === 'matchNotFound';
  useEffect(() => {
    if (!searching) return;
    let ticking: ReturnType<typeof setInterval> | undefined;
    const start = setTimeout(() => {
      ticking = setInterval(() => playSound('audio/random_match.mp3'), soundEvery);
    }, soundPause);
    return () => {
      clearTimeout(start);
      clearInterval(ticking);
    };
  }, [searching]);

  return (
    <ScreenBackground ref={useCover()} className={styles.overlay}>
      <img
        className={styles.artist}
        src={picture('artist_img')}
        alt=""
        data-aside={search.type !== 'findOpponent' || undefined}
      />
      <div className={styles.sent}>
        <img src={picture('game_over_tick')} alt="" />
        You Sent a Drawing!
      </div>
      <Orbit game={search.type === 'matchFound' ? search.game : undefined} still={!searching} />
      <div className={styles.news} role="status">
        <News search={search} />
      </div>
    </ScreenBackground>
  );
}

function Orbit({ game, still }: { game: GameModel | undefined; still: boolean }) {
  const { playerId } = service(OwnPlayer);
  return (
    <div className={styles.orbit} data-still={still || undefined}>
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
        <span>{game ? <PlayerPhoto playerId={game.opponentId} size={40} /> : <IconAvatar size={40} />}</span>
      </span>
    </div>
  );
}

function News({ search }: { search: MatchSearch }) {
  switch (search.type) {
    case 'findOpponent':
      return <h2>Finding you a match..</h2>;
    case 'matchNotFound':
      return (
        <Panel
          title="Waiting for too long?"
          text="We will notify once the opponent is ready!"
          button="OKAY"
          onTap={() => goHome(HomeTab.games, true)}
        />
      );
    case 'matchFound':
      return <Found game={search.game} onGuess={search.onGuess} />;
  }
}

function Found({ game, onGuess }: { game: GameModel; onGuess: () => void }) {
  useBloc(game);
  const name = ellipsize(game.opponentName, longestName);
  return (
    <Panel
      title="Match Found!"
      text={`${name} has sent you a drawing to guess!`}
      button="GUESS"
      onTap={onGuess}
    />
  );
}

interface PanelProps {
  readonly title: string;
  readonly text: ReactNode;
  readonly button: string;
  readonly onTap: () => void;
}

function Panel({ title, text, button, onTap }: PanelProps) {
  return (
    <div className={styles.panel}>
      <h2>{title}</h2>
      <p>{text}</p>
      <DepthButton label={button} width="100%" height={47} fontSize={24} onTap={onTap} />
    </div>
  );
}
