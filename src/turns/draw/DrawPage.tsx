import { isDrawingWanted } from '../../data/games/turnRules';
import { askToQuitDrawing, isDrawingOpen } from '../../drawScreen/askToQuitDrawing';
import { DrawScreenBody, drawScreenPage } from '../../drawScreen/DrawScreenBody';
import { useSendFailure } from '../../drawScreen/useSendFailure';
import { GameChatButton } from '../../games/chat/GameChatButton';
import { GameHeader } from '../../games/GameHeader';
import { usePreparedEnd } from '../../rounds/usePreparedEnd';
import { DrawingAdBanner } from '../../services/ads/DrawingAdBanner';
import { goHomeFromGame } from '../../services/home/homeNavigation';
import { useUnfinishedTurn } from '../../services/turns/unfinishedTurn';
import { useBloc } from '../../state/useBloc';
import { ScreenBackground } from '../../ui/frame/ScreenBackground';
import { BusyOverlay } from '../../ui/loading/BusyOverlay';
import type { PageProps } from '../../ui/navigation/Navigator';
import { useBackHandler, useHolder } from '../../ui/navigation/pageHooks';
import { ClosedGame } from '../ClosedGame';
import { AfterSendOverlay } from '../sent/AfterSendOverlay';
import { DrawIntroCard } from './DrawIntroCard';
import { GameDraw } from './GameDraw';
import { MatchSearchOverlay } from './MatchSearchOverlay';

/** The player draws a word for the opponent in a game of two. */
export default function DrawPage({ args: [game, word, isRandomMatch, isNewGame] }: PageProps<'/draw'>) {
  const draw = useHolder(() => new GameDraw({ game, word, isRandomMatch, isNewGame }));
  useBackHandler(() => {
    askToQuitDrawing(draw.round, goHomeFromGame);
    return true;
  });
  usePreparedEnd(isRandomMatch ? 'randomDrawing' : 'drawing');
  // Each part subscribes by itself: rendering the whole page at every step would be slow.
  return (
    <ScreenBackground className={drawScreenPage}>
      <GameHeader
        game={game}
        onBack={() => askToQuitDrawing(draw.round, goHomeFromGame)}
        subtitle={isRandomMatch ? 'Finish drawing to match' : undefined}
      >
        <GameChatButton game={game} />
      </GameHeader>
      <Body draw={draw} />
      {/* In a player's first drawing a guide replaces the card. */}
      {!draw.guide.isDue && <DrawIntroCard word={word.word} game={game} />}
      <DrawOutcome draw={draw} />
    </ScreenBackground>
  );
}

interface DrawProps {
  readonly draw: GameDraw;
}

function Body({ draw }: DrawProps) {
  const { game } = draw.turn;
  const recipient = useBloc(game, () => game.opponentName);
  const guide = useBloc(draw.guide);
  return (
    <DrawScreenBody
      round={draw.round}
      context={{ game_id: game.game?.id ?? '', gameType: game.game?.type ?? 'unknown' }}
      recipient={recipient}
      guide={guide}
      below={<DrawingAdBanner />}
    />
  );
}

/** Covers the board after the drawing was sent. */
function DrawOutcome({ draw: { round, turn } }: DrawProps) {
  const state = useBloc(round);
  useUnfinishedTurn(turn.game.opponentId, !isDrawingOpen(round), (choice) =>
    askToQuitDrawing(round, choice.leave, choice.stay),
  );
  useSendFailure(round);
  const { game } = turn;
  const { id } = round.controller.drawing;
  const closeDrawing = () => {
    // If the game has only moved on, the drawing waits for the player's next turn in it.
    if (game.closedBecause) round.add({ type: 'QuitDrawingEvent' });
    else round.saveDraft();
  };
  switch (state.type) {
    case 'saving':
      return <BusyOverlay text="Sending" />;
    case 'finish':
      return <AfterSendOverlay game={game} sent={state} />;
    case 'searching':
      return <MatchSearchOverlay search={state.search} />;
    case 'saveFailed':
      return null;
    default:
      return (
        <ClosedGame
          game={game}
          isWanted={() => isDrawingWanted(game.game, game.playerId, id)}
          round={round}
          onLeave={closeDrawing}
        />
      );
  }
}
