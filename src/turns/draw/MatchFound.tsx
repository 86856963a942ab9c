import type { GameModel } from '../../data/games/GameModel';
import { PlayerPhoto } from '../../profile/PlayerPhoto';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { useBloc } from '../../state/useBloc';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { StageRays } from '../../ui/celebration/ResultStage';
import { LongText } from '../../ui/frame/LongText';
import { ScreenBackground } from '../../ui/frame/ScreenBackground';
import { useChoreography } from '../../ui/motion/useChoreography';
import { useCover } from '../../ui/overlays/useCover';
import { picture } from '../../ui/pictures/picture';
import { ellipsize } from '../../ui/text';
import styles from './MatchFound.module.css';

const maxNameLength = 20;
/** Milliseconds until both players have flown in. */
const meetingAfter = 300;

/** Shows the opponent that was found, whose drawing the player can guess. */
export function MatchFound({ game, onGuess }: { readonly game: GameModel; readonly onGuess: () => void }) {
  useBloc(game);
  const { playerId, currentPlayer } = service(OwnPlayer);
  const name = ellipsize(game.opponentName, maxNameLength);
  useChoreography(async (scene) => {
    await scene.wait(meetingAfter);
    scene.sound('audio/battle_screen.mp3');
  });
  return (
    <ScreenBackground ref={useCover()} className={styles.page}>
      <StageRays top="calc(-38 * var(--hu))" />
      <h2>
        <img className={styles.title} src={picture('match_found')} alt="Match Found!" />
      </h2>
      <Player playerId={game.opponentId} name={name} level={game.opponentPlayer?.user.level} />
      <Player playerId={playerId} name="You" level={currentPlayer.user.level} />
      <div className={styles.versus}>
        <svg viewBox="0 0 120 120" aria-hidden>
          <path d="m118 60-22 12 11 22-25-3-4 24-18-17-18 17-4-24-25 3 11-22L2 60l22-12-11-22 25 3 4-24 18 17L78 5l4 24 25-3-11 22Z" />
        </svg>
        <b>VS</b>
      </div>
      <img className={styles.artist} src={picture('artist_img')} alt="" />
      <section className={styles.desk} role="status">
        <p>{name} has sent you a drawing to guess!</p>
        <DepthButton label="GUESS" width={262} height={50} fontSize={24} onTap={onGuess} />
      </section>
    </ScreenBackground>
  );
}

interface PlayerProps {
  readonly playerId: string;
  readonly name: string;
  readonly level?: number | null;
}

const Player = ({ playerId, name, level }: PlayerProps) => (
  <div className={styles.player}>
    <PlayerPhoto playerId={playerId} size={128} />
    <b>
      <LongText>{name}</LongText>
    </b>
    <span>LEVEL {level ?? 0}</span>
  </div>
);
