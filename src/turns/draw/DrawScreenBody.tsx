import { type RefObject, useEffect, useRef } from 'react';
import { DrawingForHeader } from '../../drawing/DrawingForHeader';
import type { DrawingEvent } from '../../drawing/drawingEvents';
import { BrushSizesBubble } from '../../drawing/tools/BrushSizesBubble';
import type { DrawingToolsBloc } from '../../drawing/tools/DrawingToolsBloc';
import { showColorRecommendationIntro } from '../../economy/palette/colorRecommendationIntro';
import { useBloc } from '../../state/useBloc';
import { globalOffsetOf } from '../../ui/coachOverlay';
import { picture } from '../../ui/pictures/picture';
import { ellipsize } from '../../ui/text';
import { askToTrashDrawing } from './askToTrashDrawing';
import type { DrawBloc, DrawScreenState } from './DrawBloc';
import { DrawingDesk } from './DrawingDesk';
import styles from './DrawScreenBody.module.css';

const longestRecipient = 15;

interface DrawScreenBodyProps {
  readonly bloc: DrawBloc;
  readonly tools: DrawingToolsBloc;
}

/** What is drawn for whom, the board, the tools and the main button. */
export function DrawScreenBody({ bloc, tools }: DrawScreenBodyProps) {
  const { game, word } = bloc.turn;
  useBloc(game);
  return (
    <>
      <div className={styles.title}>
        <DrawingForHeader word={word.word} recipient={ellipsize(game.opponentName, longestRecipient)} />
      </div>
      <Desk bloc={bloc} tools={tools} />
    </>
  );
}

function Desk({ bloc, tools }: DrawScreenBodyProps) {
  const { controller, suggestedColors } = bloc;
  const step = useBloc(bloc, highlightedStep);
  const isBlocked = useBloc(bloc, (state) => step !== undefined || sendBlocked.has(state.type));
  const panel = useRef<HTMLDivElement>(null);
  useColorIntro(bloc, tools, panel);
  const draw = (event: DrawingEvent) => {
    if (event.type === 'TrashEvent') return askToTrashDrawing(() => bloc.add(event));
    const wasGuided = event.type === 'PenSizeEvent' && bloc.state.type === 'showPencilFtue';
    bloc.add(event);
    if (wasGuided) tools.add({ type: 'OpenColorPalettePanelEvent' });
  };
  return (
    <>
      {step && <div className={styles.dim} />}
      <DrawingDesk
        controller={controller}
        tools={tools}
        word={bloc.turn.word.word}
        suggestedColors={suggestedColors}
        highlightedTool={step}
        sizesBubble={<BrushSizesBubble delay={1000} className={styles.sizesBubble} />}
        panel={panel}
        overBoard={<StartHint bloc={bloc} />}
        onEvent={draw}
        onSend={() => bloc.add({ type: 'SendDrawingEvent' })}
        sendDisabled={isBlocked}
      />
    </>
  );
}

const sendBlocked: ReadonlySet<DrawScreenState['type']> = new Set([
  'showStartDrawingFtue',
  'disableSendButton',
]);

/** The tool that the first drawing's guide points at. */
function highlightedStep({ type }: DrawScreenState): 'pencil' | 'color' | undefined {
  if (type === 'showPencilFtue') return 'pencil';
  return type === 'showColorPaletteFtue' ? 'color' : undefined;
}

/** On the white board of a player's first drawing. */
function StartHint({ bloc }: { bloc: DrawBloc }) {
  if (!useBloc(bloc, ({ type }) => type === 'showStartDrawingFtue')) return null;
  return (
    <div className={styles.hint}>
      <img src={picture('pencil_graphic')} alt="" />
      <b>Start Drawing</b>
      This is your Canvas!
    </div>
  );
}

/** Introduces the colours that suit the word, over the palette. */
function useColorIntro(bloc: DrawBloc, tools: DrawingToolsBloc, panel: RefObject<HTMLElement | null>): void {
  const isDue = useBloc(bloc, ({ type }) => type === 'showInkConsumableFtue');
  useEffect(() => {
    if (!isDue) return;
    tools.add({ type: 'OpenColorPalettePanelEvent' });
    bloc.add({ type: 'ReapplyPenSizeEvent' });
    const page = panel.current?.querySelector('section')?.lastElementChild;
    void showColorRecommendationIntro(bloc.suggestedColors, globalOffsetOf(page).y);
  }, [isDue, bloc, tools, panel]);
}
