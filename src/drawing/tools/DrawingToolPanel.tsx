import type { CSSProperties, ReactNode } from 'react';
import type { Argb } from '../../records/DrawingCommand';
import { useBloc } from '../../state/useBloc';
import { picture } from '../../ui/pictures/picture';
import { BrushSizePanel } from './BrushSizePanel';
import styles from './DrawingToolPanel.module.css';
import type { DrawingToolsBloc } from './DrawingToolsBloc';
import { DrawingToolTray, type DrawingToolType, type TrayAction } from './DrawingToolTray';

interface DrawingToolPanelProps {
  readonly tools: DrawingToolsBloc;
  /** Height of tray and page together, in screen pixels. */
  readonly totalHeight: number;
  readonly onToolSelected: (tool: DrawingToolType) => unknown;
  readonly onSizeSelected: (tool: 'pencil' | 'eraser', level: number, width: number) => unknown;
  /** The page with the colours. */
  readonly palette: ReactNode;
  readonly suggestedColors?: ReadonlySet<Argb>;
  /** The SEND or APPLY button at the end of the tray. */
  readonly action?: TrayAction;
  readonly tutorialHighlight?: boolean;
  readonly highlightedTool?: DrawingToolType;
  /** The speech bubble of the tutorial step about the pencil. */
  readonly coachBubble?: ReactNode;
}

/** The tools under the canvas: the tray, and below it sizes or colours. */
export function DrawingToolPanel({
  tools,
  totalHeight,
  onToolSelected,
  onSizeSelected,
  palette,
  suggestedColors,
  action,
  tutorialHighlight = false,
  highlightedTool,
  coachBubble,
}: DrawingToolPanelProps) {
  const { panel, color, penSizeLevel, eraserSizeLevel } = useBloc(tools);
  // With suggested colours the palette has a title and needs more height.
  const trayShare = suggestedColors?.size ? 0.46 : 0.53;
  const sizes = { color, tutorialHighlight, onSizeSelected };
  return (
    <section
      className={styles.panel}
      style={{ height: totalHeight, '--tray-share': trayShare } as CSSProperties}
      data-highlight={tutorialHighlight ? '' : undefined}
      aria-label="Drawing tools"
      data-while-drawing="yes"
    >
      <DrawingToolTray
        panel={panel}
        onToolSelected={onToolSelected}
        action={action}
        tutorialHighlight={tutorialHighlight}
        highlightedTool={highlightedTool}
      />
      <div className={styles.page}>
        {panel === 'pencil' && <BrushSizePanel tool="pencil" selectedLevel={penSizeLevel} {...sizes} />}
        {panel === 'eraser' && <BrushSizePanel tool="eraser" selectedLevel={eraserSizeLevel} {...sizes} />}
        {panel === 'colorPalette' && palette}
      </div>
      {highlightedTool === 'pencil' && coachBubble && <div className={styles.coach}>{coachBubble}</div>}
      {highlightedTool === 'color' && (
        <div className={styles.coach} data-tool="color">
          <TutorialArrow />
        </div>
      )}
    </section>
  );
}

/** A bouncing arrow above the tool to tap. */
export function TutorialArrow() {
  return <img className={styles.arrow} src={picture('ftue_arrow')} alt="" />;
}
