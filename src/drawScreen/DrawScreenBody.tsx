import { type ReactNode, type RefObject, useEffect, useRef } from 'react';
import { DrawingForHeader } from '../drawing/DrawingForHeader';
import type { DrawRoundView } from '../drawing/DrawRound';
import type { DrawingEvent } from '../drawing/drawingEvents';
import { BrushSizesBubble } from '../drawing/tools/BrushSizesBubble';
import type { DrawingToolsBloc } from '../drawing/tools/DrawingToolsBloc';
import { showColorRecommendationIntro } from '../economy/palette/colorRecommendationIntro';
import type { DrawingInspiration } from '../inspiration/DrawingInspiration';
import { useBloc, useStream } from '../state/useBloc';
import { picture } from '../ui/pictures/picture';
import { ellipsize } from '../ui/text';
import { askToTrashDrawing } from './askToTrashDrawing';
import { DrawingWorkspace } from './DrawingWorkspace';
import styles from './DrawScreenBody.module.css';
import { useDraft } from './useDraft';

/** For the page that holds it, below a header. */
export const drawScreenPage = styles.page;

const maxRecipientLength = 15;

/** What a guide has come to that shows the tools to somebody who draws for the first time. */
export type DrawingGuideState =
  /** Pick a size, pick a colour, draw. */
  | 'size'
  | 'color'
  | 'canvas'
  /** The way is free, but nothing has been drawn yet. */
  | 'free'
  | 'over';

interface DrawScreenBodyProps {
  readonly round: DrawRoundView;
  readonly tools: DrawingToolsBloc;
  /** For whom it is drawn. */
  readonly recipient: string;
  readonly guide?: DrawingGuideState;
  readonly inspiration?: DrawingInspiration;
  /** First a card names the word. */
  readonly hasIntro?: boolean;
  readonly below?: ReactNode;
}

/** What is drawn for whom, the board, the tools and the main button. */
export function DrawScreenBody({
  round,
  tools,
  recipient,
  guide = 'over',
  inspiration,
  hasIntro = true,
  below,
}: DrawScreenBodyProps) {
  const { word } = round.controller.mainLayer.recorder.drawing.meta.word;
  const panel = useRef<HTMLDivElement>(null);
  useColorIntro(round, tools, panel);
  useDraft(round);
  useEffect(() => {
    if (guide === 'color') tools.add({ type: 'OpenColorPalettePanelEvent' });
  }, [guide, tools]);
  const draw = (event: DrawingEvent) => {
    if (event.type === 'TrashEvent') askToTrashDrawing(() => round.add(event));
    else round.add(event);
  };
  const highlightedTool = highlights[guide];
  return (
    <>
      <div className={styles.title}>
        <Title word={word} recipient={ellipsize(recipient, maxRecipientLength)} inspiration={inspiration} />
      </div>
      {highlightedTool && <div className={styles.dim} />}
      <DrawingWorkspace
        controller={round.controller}
        tools={tools}
        word={word}
        suggestedColors={round.suggestedColors}
        highlightedTool={highlightedTool}
        animateEntrance={hasIntro}
        sizesBubble={<BrushSizesBubble delay={1000} className={styles.sizesBubble} />}
        panel={panel}
        overBoard={guide === 'canvas' && <StartHint />}
        onEvent={draw}
        onSend={() => round.add({ type: 'SendDrawingEvent' })}
        sendDisabled={guide !== 'over'}
        inspiration={inspiration}
        below={below}
      />
    </>
  );
}

interface TitleProps {
  readonly word: string;
  readonly recipient: string;
  readonly inspiration?: DrawingInspiration;
}

function Title({ inspiration, ...title }: TitleProps) {
  return inspiration ? (
    <TitleWithOwl inspiration={inspiration} {...title} />
  ) : (
    <DrawingForHeader {...title} />
  );
}

function TitleWithOwl({ inspiration, ...title }: Required<TitleProps>) {
  const isOffered = useBloc(inspiration, (state) => state.isOffered);
  const nudging = useStream(inspiration.tracker.nudging, false);
  const open = () => inspiration.add({ type: 'OpenInspirationEvent' });
  return <DrawingForHeader {...title} onInspiration={isOffered ? open : undefined} nudging={nudging} />;
}

/** The tool that the first drawing's guide points at. */
const highlights: Readonly<Partial<Record<DrawingGuideState, 'pencil' | 'color'>>> = {
  size: 'pencil',
  color: 'color',
};

/** On the white board of a player's first drawing. */
const StartHint = () => (
  <div className={styles.hint}>
    <img src={picture('pencil_graphic')} alt="" />
    <b>Start Drawing</b>
    This is your Canvas!
  </div>
);

/** Introduces the colours that suit the word, over the palette. */
function useColorIntro(
  round: DrawRoundView,
  tools: DrawingToolsBloc,
  panel: RefObject<HTMLElement | null>,
): void {
  const isDue = useBloc(round, ({ type }) => type === 'showInkConsumableFtue');
  useEffect(() => {
    if (!isDue) return;
    tools.add({ type: 'OpenColorPalettePanelEvent' });
    round.add({ type: 'ReapplyPenSizeEvent' });
    const page = panel.current?.querySelector('section')?.lastElementChild;
    const intro = showColorRecommendationIntro(round.suggestedColors, page);
    // SEND may have been tapped in the same moment.
    return () => intro.close();
  }, [isDue, round, tools, panel]);
}
