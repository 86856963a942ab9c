import type { BehaviorSubject } from 'rxjs';
import { useStream } from '../../state/useBloc';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { picture, smallPicture } from '../../ui/pictures/picture';
import styles from './DrawingToolPanel.module.css';
import type { SelectedDrawingToolPanel } from './DrawingToolsBloc';

export type DrawingToolType = 'pencil' | 'color' | 'eraser' | 'undo' | 'trash';

const tools: readonly {
  readonly tool: DrawingToolType;
  readonly label: string;
  readonly image: string;
  readonly panel?: SelectedDrawingToolPanel;
}[] = [
  { tool: 'pencil', label: 'Pencil', image: picture('pencil_icn'), panel: 'pencil' },
  { tool: 'color', label: 'Colors', image: smallPicture('color_palette'), panel: 'colorPalette' },
  { tool: 'eraser', label: 'Eraser', image: picture('eraser_icn'), panel: 'eraser' },
  { tool: 'undo', label: 'Undo', image: picture('undo') },
  { tool: 'trash', label: 'Trash drawing', image: smallPicture('trash') },
];

/** The main button, on screens that have no separate row for it. */
export interface TrayAction {
  readonly label: string;
  readonly onTap: () => unknown;
  /** True while a tutorial step blocks the button. */
  readonly disabled?: boolean;
  /** True once there is something to send. */
  readonly hasContent: BehaviorSubject<boolean>;
}

interface DrawingToolTrayProps {
  readonly panel: SelectedDrawingToolPanel;
  readonly onToolSelected: (tool: DrawingToolType) => unknown;
  readonly action?: TrayAction;
  /** Shows only the tool that the tutorial step is about. */
  readonly tutorialHighlight?: boolean;
  readonly highlightedTool?: DrawingToolType;
}

export function DrawingToolTray({
  panel,
  onToolSelected,
  action,
  tutorialHighlight = false,
  highlightedTool,
}: DrawingToolTrayProps) {
  return (
    <div className={styles.tray} data-with-action={action ? '' : undefined}>
      {tools.map(({ tool, label, image, panel: opens }) => (
        <div
          key={tool}
          className={styles.seat}
          data-hidden={tutorialHighlight && tool !== highlightedTool ? '' : undefined}
        >
          <ToolIconButton
            label={label}
            image={image}
            active={opens && opens === panel}
            instant={tool !== 'trash'}
            onTap={() => onToolSelected(tool)}
          />
        </div>
      ))}
      {action && <i className={styles.space} />}
      {action && <TrayActionButton {...action} hidden={tutorialHighlight} />}
    </div>
  );
}

interface ToolIconButtonProps {
  readonly label: string;
  readonly image: string;
  /** Undefined for tools that open no panel. */
  readonly active?: boolean;
  readonly instant?: boolean;
  readonly onTap: () => unknown;
}

function ToolIconButton({ label, image, active, instant, onTap }: ToolIconButtonProps) {
  return (
    <SoundButton label={label} pressed={active} className={styles.tool} instant={instant} onTap={onTap}>
      <img src={image} alt="" />
    </SoundButton>
  );
}

function TrayActionButton({ label, onTap, disabled, hasContent, hidden }: TrayAction & { hidden: boolean }) {
  const ready = useStream(hasContent, hasContent.value) && !disabled;
  return (
    <div
      className={styles.action}
      data-hidden={hidden ? '' : undefined}
      // On tablets the drawing hand may touch SEND. Unlike a tool, it can't be taken back.
      data-while-drawing="no"
    >
      <DepthButton
        label={label}
        onTap={onTap}
        disabled={!ready}
        width="100%"
        height="calc(37 * var(--hu))"
        fontSize={18}
      />
    </div>
  );
}
