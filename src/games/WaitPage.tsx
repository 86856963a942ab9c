import type { ReactNode } from 'react';
import type { GameModel } from '../data/games/GameModel';
import { PlayerPhoto } from '../profile/PlayerPhoto';
import { openGame } from '../services/games/gameNavigation';
import { HomeTab, returnHome } from '../services/home/homeNavigation';
import { useBloc } from '../state/useBloc';
import { DepthButton } from '../ui/buttons/DepthButton';
import { ScreenBackground } from '../ui/frame/ScreenBackground';
import { appNavigator, type PageProps } from '../ui/navigation/Navigator';
import { useBackHandler } from '../ui/navigation/pageHooks';
import { picture } from '../ui/pictures/picture';
import { ellipsize, isolateName } from '../ui/text';
import { GameChat } from './chat/GameChat';
import { GameHeader } from './GameHeader';
import styles from './WaitPage.module.css';

/** Shown while it is the opponent's turn. The players can chat here. */
export default function WaitPage({ args: [game] }: PageProps<'/waitPage'>) {
  useBackHandler(() => {
    returnHome(HomeTab.games);
    return true;
  });
  return (
    <ScreenBackground className={styles.page}>
      <GameHeader game={game} onBack={() => returnHome(HomeTab.games, true)} />
      <GameChat game={game} above={<WaitStrip game={game} />} silence={<WaitPanel game={game} />} />
    </ScreenBackground>
  );
}

const maxNameLength = 20;

interface WaitProps {
  readonly game: GameModel;
}

/** Fills the chat until the first message. */
function WaitPanel({ game }: WaitProps) {
  return (
    <div className={styles.body}>
      <section className={styles.panel}>
        <img className={styles.pencilo} src={picture('pencilo_waits')} alt="" />
        <Waiting game={game} isLarge />
      </section>
    </div>
  );
}

const WaitStrip = ({ game }: WaitProps) => (
  <section className={styles.strip}>
    <Waiting game={game} />
  </section>
);

/** Says who has the next turn, with a PLAY button when it is the player's. */
function Waiting({ game, isLarge }: WaitProps & { readonly isLarge?: boolean }): ReactNode {
  useBloc(game);
  const isNext = game.myCanvasState !== 'wait' && game.myCanvasState !== 'unknown';
  const name = ellipsize(game.opponentName, maxNameLength);
  return (
    <>
      <div className={styles.thinker}>
        <PlayerPhoto playerId={game.opponentId} size={isLarge ? 70 : 42} />
        {!isNext && <ThinkingBubble />}
      </div>
      {isNext ? (
        <p>
          <bdi>{name}</bdi> is ready!
        </p>
      ) : (
        <p>
          Wait for <bdi dir="ltr">{isolateName(name)}'s</bdi> turn to draw
        </p>
      )}
      {isNext && (
        <DepthButton
          label="PLAY"
          width={isLarge ? 130 : 80}
          onTap={() => {
            appNavigator.pop();
            openGame(game);
          }}
        />
      )}
    </>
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
