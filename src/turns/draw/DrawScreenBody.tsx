import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { DrawingCanvasView } from '../../drawing/DrawingCanvasView';
import { DrawingForHeader } from '../../drawing/DrawingForHeader';
import { drawingActionLabel } from '../../drawing/InspirationMode';
import { DrawingToolPanel } from '../../drawing/tools/DrawingToolPanel';
import type { DrawingToolsBloc } from '../../drawing/tools/DrawingToolsBloc';
import { penHandlers, toolHandlers } from '../../drawing/tools/toolHandlers';
import { ColorPalette } from '../../economy/palette/ColorPalette';
import { showColorRecommendationIntro } from '../../economy/palette/colorRecommendationIntro';
import { useBloc, useStream } from '../../state/useBloc';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { CoachBubbleShape } from '../../ui/coach/CoachMark';
import { globalOffsetOf } from '../../ui/coachOverlay';
import { FadeInOnShow } from '../../ui/motion/FadeInOnShow';
import { picture } from '../../ui/pictures/picture';
import { ellipsize } from '../../ui/text';
import { isTabletLayout, type Size, screenSize } from '../../ui/units';
import { askToTrashDrawing } from './askToTrashDrawing';
import { boardLayout } from './boardLayout';
import type { DrawBloc, DrawScreenState } from './DrawBloc';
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
  const [desk, room] = useRoom();
  const [{ pen, handlers }] = useState(() => handlersFor(bloc, tools));
  const step = useBloc(bloc, highlightedStep);
  const isBlocked = useBloc(bloc, (state) => step !== undefined || sendBlocked.has(state.type));
  const layout =
    room &&
    boardLayout({
      ...room,
      unit: screenSize().height / 844,
      isTablet: isTabletLayout(),
      hasSuggestedColors: suggestedColors.size > 0,
    });
  const panel = useRef<HTMLDivElement>(null);
  useColorIntro(bloc, tools, panel);
  const send = { onTap: () => bloc.add({ type: 'SendDrawingEvent' }), disabled: isBlocked };
  return (
    <>
      {step && <div className={styles.dim} />}
      <div ref={desk} className={styles.desk}>
        {layout && (
          <>
            <div className={styles.board} data-narrow={layout.boardWidth < room.width || undefined}>
              <DrawingCanvasView
                width={layout.boardWidth}
                height={layout.boardHeight}
                controller={controller}
                pen={pen}
                tutorialHighlight={step !== undefined}
              >
                <i className={styles.edge} />
                <StartHint bloc={bloc} />
              </DrawingCanvasView>
            </div>
            <div ref={panel} className={styles.tools}>
              <DrawingToolPanel
                tools={tools}
                totalHeight={layout.toolsHeight}
                suggestedColors={suggestedColors}
                palette={
                  <ColorPalette
                    tools={tools}
                    onColorSelected={handlers.onColorSelected}
                    recommendedColors={suggestedColors}
                    word={bloc.turn.word.word}
                    tutorial={step !== undefined}
                  />
                }
                tutorialHighlight={step !== undefined}
                highlightedTool={step}
                coachBubble={<SizesBubble />}
                {...handlers}
                action={
                  layout.roomForButton
                    ? undefined
                    : { label: 'SEND', hasContent: controller.hasContent, ...send }
                }
              />
            </div>
            {layout.roomForButton && <MainButton bloc={bloc} {...send} />}
          </>
        )}
      </div>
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

function handlersFor(bloc: DrawBloc, tools: DrawingToolsBloc) {
  const send: DrawBloc['add'] = (event) => bloc.add(event);
  const handlers = toolHandlers(tools, send, () => askToTrashDrawing(() => bloc.add({ type: 'TrashEvent' })));
  return {
    pen: penHandlers(send),
    handlers: {
      ...handlers,
      onSizeSelected: (...size: Parameters<typeof handlers.onSizeSelected>) => {
        const wasGuided = bloc.state.type === 'showPencilFtue';
        handlers.onSizeSelected(...size);
        if (wasGuided) tools.add({ type: 'OpenColorPalettePanelEvent' });
      },
    },
  };
}

function SizesBubble() {
  return (
    <FadeInOnShow delay={1000} duration={300}>
      <CoachBubbleShape tail={{ x: -0.8, y: -1 }} className={styles.sizesBubble}>
        We have 6 brush sizes for you. Pick the size of your choice
      </CoachBubbleShape>
    </FadeInOnShow>
  );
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

interface MainButtonProps {
  readonly bloc: DrawBloc;
  readonly onTap: () => void;
  readonly disabled: boolean;
}

function MainButton({ bloc: { controller }, onTap, disabled }: MainButtonProps) {
  const { mode } = useStream(controller.mode, controller.mode.value);
  const hasContent = useStream(controller.hasContent, controller.hasContent.value);
  return (
    <DepthButton
      className={styles.send}
      label={drawingActionLabel(mode)}
      onTap={onTap}
      disabled={disabled || !hasContent}
      width="calc(262 * var(--wu))"
      height="calc(50 * var(--hu))"
      fontSize={22}
    />
  );
}

/** The size of an element, from its first frame on. */
function useRoom() {
  const element = useRef<HTMLDivElement>(null);
  const [size, setSize] = useState<Size>();
  useLayoutEffect(() => {
    const box = element.current;
    if (!box) return;
    const measure = () => {
      const { clientWidth: width, clientHeight: height } = box;
      setSize((old) => (old?.width === width && old.height === height ? old : { width, height }));
    };
    measure();
    const watch = new ResizeObserver(measure);
    watch.observe(box);
    return () => watch.disconnect();
  }, []);
  return [element, size] as const;
}
