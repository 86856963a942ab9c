import { type ReactNode, type RefObject, useEffect, useRef } from 'react';
import { DrawingForHeader } from '../drawing/DrawingForHeader';
import type { DrawRoundView } from '../drawing/DrawRound';
import type { DrawingEvent } from '../drawing/drawingEvents';
import { BrushSizesBubble } from '../drawing/tools/BrushSizesBubble';
import { DrawingToolsBloc } from '../drawing/tools/DrawingToolsBloc';
import { showColorRecommendationIntro } from '../economy/palette/colorRecommendationIntro';
import { DrawingInspiration, type DrawingInspirationOptions } from '../inspiration/DrawingInspiration';
import { InventoryService } from '../registry/contracts/InventoryService';
import { service } from '../registry/services';
import { useBloc, useStream } from '../state/useBloc';
import { waitUntilInSight } from '../ui/coach/inSight';
import { useHolder } from '../ui/navigation/pageHooks';
import type { Overlay } from '../ui/overlays/overlays';
import { picture } from '../ui/pictures/picture';
import { ellipsize } from '../ui/text';
import { askToTrashDrawing } from './askToTrashDrawing';
import { DrawingWorkspace } from './DrawingWorkspace';
import styles from './DrawScreenBody.module.css';
import { useDraft } from './useDraft';

/** Class for the page around `DrawScreenBody`, which stands below a header. */
export const drawScreenPage = styles.page;

const maxRecipientLength = 15;

/** The step of the guide that shows the tools in a player's first drawing. */
export type DrawingGuideState =
  /** Pick a size, then a colour, then draw. */
  | 'size'
  | 'color'
  | 'canvas'
  /** The guide is done, but nothing has been drawn yet. */
  | 'free'
  | 'over';

interface DrawScreenBodyProps extends Pick<DrawingInspirationOptions, 'context' | 'giveTime'> {
  readonly round: DrawRoundView;
  /** Name of the player or group that gets the drawing. */
  readonly recipient: string;
  readonly guide?: DrawingGuideState;
  /** A card with the word shows first. */
  readonly hasIntro?: boolean;
  readonly below: ReactNode;
}

/** A drawing screen below its header: word and recipient, board, tools and main button. */
export function DrawScreenBody({
  round,
  recipient,
  guide = 'over',
  hasIntro = true,
  below,
  ...about
}: DrawScreenBodyProps) {
  const tools = useHolder(
    () => new DrawingToolsBloc(service(InventoryService).states, round.controller.tools),
  );
  const inspiration = useHolder(() => new DrawingInspiration({ round, ...about }));
  const { word } = round.controller.drawing.meta.word;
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
        suggestedColors={round.suggestedColors}
        highlightedTool={highlightedTool}
        animateEntrance={hasIntro}
        sizesBubble={<BrushSizesBubble className={styles.sizesBubble} />}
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
  readonly inspiration: DrawingInspiration;
}

function Title({ inspiration, ...title }: TitleProps) {
  const isOffered = useBloc(inspiration, (state) => state.isOffered);
  const nudging = useStream(inspiration.tracker.nudging, false);
  const open = () => inspiration.add({ type: 'OpenInspirationEvent' });
  return <DrawingForHeader {...title} onInspiration={isOffered ? open : undefined} nudging={nudging} />;
}

/** The tool that each step of the first drawing's guide points at. */
const highlights: Readonly<Partial<Record<DrawingGuideState, 'pencil' | 'color'>>> = {
  size: 'pencil',
  color: 'color',
};

/** Shown on the empty board of a player's first drawing. */
const StartHint = () => (
  <div className={styles.hint}>
    <img src={picture('pencil_graphic')} alt="" />
    <b>Start Drawing</b>
    This is your Canvas!
  </div>
);

/** Shows a hint over the palette that some colours suit the word. */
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
    let isOver = false;
    let intro: Overlay | undefined;
    // Not over the question whether to quit, for example.
    void waitUntilInSight(panel, () => isOver).then((isSeen) => {
      if (isSeen) intro = showColorRecommendationIntro(round.suggestedColors, page);
    });
    // Closes the hint if SEND was tapped at the same moment.
    return () => {
      isOver = true;
      intro?.close();
    };
  }, [isDue, round, tools, panel]);
}
