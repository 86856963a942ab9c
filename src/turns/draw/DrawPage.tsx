import { DrawingCanvasView } from '../../drawing/DrawingCanvasView';
import { DrawingForHeader } from '../../drawing/DrawingForHeader';
import { DrawingToolPanel } from '../../drawing/tools/DrawingToolPanel';
import { DrawingToolsBloc } from '../../drawing/tools/DrawingToolsBloc';
import { penHandlers, toolHandlers } from '../../drawing/tools/toolHandlers';
import { BusyOverlay } from '../../games/BusyOverlay';
import { GameHeader } from '../../games/GameHeader';
import { goHome, HomeTab } from '../../services/games/gameNavigation';
import { useBloc } from '../../state/useBloc';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { ScreenBackground } from '../../ui/frame/ScreenBackground';
import type { PageProps } from '../../ui/navigation/Navigator';
import { useBackHandler, useHolder } from '../../ui/navigation/pageHooks';
import { screenSize } from '../../ui/units';
import { DrawBloc } from './DrawBloc';

export default function DrawPage({ args: [game, word, isRandomMatch, isNewGame] }: PageProps<'/draw'>) {
  const bloc = useHolder(() => new DrawBloc({ game, word, isRandomMatch, isNewGame }));
  const tools = useHolder(() => new DrawingToolsBloc());
  const state = useBloc(bloc);
  const { width, height } = screenSize();
  const leave = () => goHome(HomeTab.games, true);
  useBackHandler(() => {
    if (state.type !== 'saving') leave();
    return true;
  });
  return (
    <ScreenBackground>
      <GameHeader game={game} onBack={leave} />
      <DrawingForHeader word={word.word} recipient={game.opponentName} />
      <DrawingCanvasView
        width={width}
        height={width / 0.963}
        controller={bloc.controller}
        pen={penHandlers((event) => bloc.add(event))}
      />
      <DrawingToolPanel
        tools={tools}
        totalHeight={(115 * height) / 844}
        {...toolHandlers(
          tools,
          (event) => bloc.add(event),
          () => bloc.add({ type: 'TrashEvent' }),
        )}
      />
      <DepthButton label="SEND" onTap={() => bloc.add({ type: 'SendDrawingEvent' })} />
      {state.type === 'saving' && <BusyOverlay text="Sending" />}
      {state.type === 'finish' && <DepthButton label="OKAY" onTap={leave} />}
      {state.type}
    </ScreenBackground>
  );
}
