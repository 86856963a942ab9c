import type { GameModel } from '../data/games/GameModel';
import { turnOutcomeTexts } from '../data/games/TurnOutcome';
import { PlayerPhoto } from '../profile/PlayerPhoto';
import { goHome, openGame } from '../services/games/gameNavigation';
import { useBloc } from '../state/useBloc';
import { DepthButton } from '../ui/buttons/DepthButton';
import { ScreenBackground } from '../ui/frame/ScreenBackground';
import { appNavigator, type PageProps } from '../ui/navigation/Navigator';
import { useBackHandler } from '../ui/navigation/pageHooks';
import { picture } from '../ui/pictures/picture';
import { ellipsize } from '../ui/text';
import { GameHeader } from './GameHeader';
import styles from './WaitPage.module.css';

/** The opponent has the next move. */
export default function WaitPage({ args: [game] }: PageProps<'/waitPage'>) {
  useBackHandler(() => {
    goHome();
    return true;
  });
  return (
    <ScreenBackground className={styles.page}>
      <GameHeader game={game} />
      <div className={styles.body}>
        <WaitPanel game={game} />
      </div>
    </ScreenBackground>
  );
}

const longestName = 20;

function WaitPanel({ game }: { game: GameModel }) {
  const { place } = useBloc(game);
  const isOver = place === 'gone' || game.game?.status === 'blocked';
  const isNext = !isOver && game.myCanvasState !== 'wait' && game.myCanvasState !== 'unknown';
  const name = ellipsize(game.opponentName, longestName);
  return (
    <section className={styles.panel}>
      <img className={styles.pencilo} src={picture('pencilo_waits')} alt="" />
      <div className={styles.thinker}>
        <PlayerPhoto playerId={game.opponentId} size={70} />
        {!isOver && !isNext && <ThinkingBubble />}
      </div>
      <p>
        {isOver ? turnOutcomeTexts.gone : isNext ? `${name} is ready!` : `Wait for ${name}'s turn to draw`}
      </p>
      {isNext && (
        <DepthButton
          label="PLAY"
          width={130}
          onTap={() => {
            appNavigator.pop();
            openGame(game);
          }}
        />
      )}
    </section>
  );
}

function ThinkingBubble() {
  return (
    <span className={styles.bubble} aria-hidden>
      <i />
      <i />
      <i />
    </span>
  );
}
