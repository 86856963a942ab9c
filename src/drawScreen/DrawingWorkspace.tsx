import { type ReactNode, type Ref, useRef, useState } from 'react';
import { DrawingCanvasView } from '../drawing/DrawingCanvasView';
import type { DrawingController } from '../drawing/DrawingController';
import type { DrawingEvent } from '../drawing/drawingEvents';
import { drawingActionLabel, type InspirationMode } from '../drawing/InspirationMode';
import { DrawingToolPanel } from '../drawing/tools/DrawingToolPanel';
import type { DrawingToolsBloc } from '../drawing/tools/DrawingToolsBloc';
import { penHandlers, toolHandlers } from '../drawing/tools/toolHandlers';
import { ColorPalette } from '../economy/palette/ColorPalette';
import { InspirationStrip, isInspirationStepAction } from '../inspiration/canvas/InspirationStrip';
import { ReferenceLayer } from '../inspiration/canvas/ReferenceLayer';
import type { DrawingInspiration, InspirationStep } from '../inspiration/DrawingInspiration';
import { useStream } from '../state/useBloc';
import { DepthButton } from '../ui/buttons/DepthButton';
import { isTabletLayout, screenSize } from '../ui/units';
import { useElementSize } from '../ui/useElementSize';
import { boardLayout } from './boardLayout';
import styles from './DrawScreenBody.module.css';

interface DrawingWorkspaceProps {
  readonly controller: DrawingController;
  readonly tools: DrawingToolsBloc;
  readonly suggestedColors?: ReadonlySet<number>;
  readonly onEvent: (event: DrawingEvent) => void;
  readonly onSend: () => void;
  /** Shown in the space that is left below the tools. */
  readonly below?: ReactNode;
  readonly sendDisabled: boolean;
  /** Needed for tracing reference images on this board. */
  readonly inspiration?: DrawingInspiration;
  /** The only tool that stays visible in a step of the guide. */
  readonly highlightedTool?: 'pencil' | 'color';
  readonly sizesBubble?: ReactNode;
  /** The board appears after the card with the word. */
  readonly animateEntrance?: boolean;
  /** Shown above the strokes, in the size of the board. */
  readonly overBoard?: ReactNode;
  /** The tools under the board. */
  readonly panel?: Ref<HTMLDivElement>;
}

const noColors: ReadonlySet<number> = new Set();

/** Events that the main button sends while a reference image is on the board. */
const inspirationSteps: Readonly<Partial<Record<InspirationMode, InspirationStep>>> = {
  position: 'StartTracingEvent',
  startTrace: 'StartTracingEvent',
  trace: 'ApplyTracingEvent',
  preview: 'BackToTracingEvent',
};

/** The board, the tools and the main button, fitted into the available space. */
export function DrawingWorkspace({
  controller,
  tools,
  suggestedColors = noColors,
  onEvent,
  onSend,
  below,
  sendDisabled,
  inspiration,
  highlightedTool,
  sizesBubble,
  animateEntrance = true,
  overBoard,
  panel,
}: DrawingWorkspaceProps) {
  const workspace = useRef<HTMLDivElement>(null);
  const space = useElementSize(workspace);
  const latest = useRef(onEvent);
  latest.current = onEvent;
  const [{ pen, handlers }] = useState(() => {
    const send = (event: DrawingEvent) => latest.current(event);
    return { pen: penHandlers(send), handlers: toolHandlers(tools, send) };
  });
  const layout =
    space &&
    boardLayout({
      ...space,
      unit: screenSize().height / 844,
      isTablet: isTabletLayout(),
      hasSuggestedColors: suggestedColors.size > 0,
    });
  const isGuided = highlightedTool !== undefined;
  const { mode } = useStream(controller.mode, controller.mode.value);
  const step = inspirationSteps[mode];
  const isStep = isInspirationStepAction(mode);
  const action = {
    label: drawingActionLabel(mode),
    onTap: step ? () => inspiration?.add({ type: step }) : onSend,
    disabled: step ? mode === 'startTrace' : sendDisabled,
  };
  return (
    <div ref={workspace} className={styles.workspace}>
      {layout && (
        <>
          <div className={styles.board} data-narrow={layout.boardWidth < space.width || undefined}>
            <DrawingCanvasView
              width={layout.boardWidth}
              height={layout.boardHeight}
              controller={controller}
              pen={pen}
              tutorialHighlight={isGuided}
              animateEntrance={animateEntrance}
            >
              <i className={styles.edge} />
              {inspiration && (
                <ReferenceLayer
                  inspiration={inspiration}
                  width={layout.boardWidth}
                  height={layout.boardHeight}
                />
              )}
              {overBoard}
            </DrawingCanvasView>
          </div>
          <div ref={panel} className={styles.tools}>
            <InspirationStrip
              mode={mode}
              action={
                !layout.roomForButton && <DepthButton {...action} width={152} height={37} fontSize={14} />
              }
            />
            <div inert={isStep}>
              <DrawingToolPanel
                tools={tools}
                totalHeight={layout.toolsHeight}
                suggestedColors={suggestedColors}
                palette={
                  <ColorPalette
                    tools={tools}
                    onColorSelected={handlers.onColorSelected}
                    recommendedColors={suggestedColors}
                    word={controller.drawing.meta.word.word}
                    tutorial={isGuided}
                  />
                }
                tutorialHighlight={isGuided}
                highlightedTool={highlightedTool}
                coachBubble={sizesBubble}
                {...handlers}
                action={
                  layout.roomForButton || isStep
                    ? undefined
                    : { hasContent: controller.hasContent, ...action }
                }
              />
            </div>
          </div>
          {layout.roomForButton && <MainButton controller={controller} needsContent={!isStep} {...action} />}
          {below}
        </>
      )}
    </div>
  );
}

interface MainButtonProps {
  readonly controller: DrawingController;
  readonly label: string;
  readonly onTap: () => void;
  readonly disabled: boolean;
  /** Disables the button until something has been drawn. */
  readonly needsContent: boolean;
}

function MainButton({ controller, label, onTap, disabled, needsContent }: MainButtonProps) {
  const hasContent = useStream(controller.hasContent, controller.hasContent.value);
  return (
    <DepthButton
      className={styles.send}
      label={label}
      onTap={onTap}
      disabled={disabled || (needsContent && !hasContent)}
      width="calc(262 * var(--wu))"
      height="calc(50 * var(--hu))"
      fontSize={22}
    />
  );
}
