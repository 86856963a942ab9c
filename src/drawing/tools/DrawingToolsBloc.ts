import type { Observable } from 'rxjs';
import type { Argb } from '../../records/DrawingCommand';
import type { PenTools } from '../../records/UnsentBoard';
import { Bloc } from '../../state/Bloc';
import { firstTools } from '../PenTools';
import { brushSizes } from './brushSizes';

export type SelectedDrawingToolPanel = 'pencil' | 'eraser' | 'colorPalette';

export interface DrawingToolsState {
  /** Index of the chosen colour in the palette. */
  readonly colorIndex: number;
  readonly color: Argb;
  /** 1 to 6, as in `brushSizes`. */
  readonly penSizeLevel: number;
  readonly eraserSizeLevel: number;
  readonly panel: SelectedDrawingToolPanel;
}

export type DrawingToolsEvent =
  | { readonly type: 'OpenPencilPanelEvent' }
  | { readonly type: 'OpenEraserPanelEvent' }
  | { readonly type: 'OpenColorPalettePanelEvent' }
  | { readonly type: 'PenSizePickedEvent'; readonly level: number }
  | { readonly type: 'EraserSizePickedEvent'; readonly level: number }
  | { readonly type: 'ColorPickedEvent'; readonly index: number; readonly color: Argb };

/** State of the tool tray. The drawing itself is changed by the screen's own state holder. */
export class DrawingToolsBloc extends Bloc<DrawingToolsEvent, DrawingToolsState> {
  /** `inventory` emits whenever the player's colours change. `begun` holds the tools of a restored drawing. */
  constructor(inventory?: Observable<unknown>, begun: PenTools = firstTools) {
    super({
      colorIndex: 0,
      color: begun.color,
      penSizeLevel: levelOf(begun.penSize),
      eraserSizeLevel: levelOf(begun.eraserSize),
      panel: begun.erasing ? 'eraser' : 'pencil',
    });
    if (inventory) this.resources.add(inventory.subscribe(() => this.refreshPalette()));
  }

  protected handle(event: DrawingToolsEvent): void {
    this.emit({ ...this.state, ...changeBy(event) });
  }

  /** Reopens the palette, so that it shows newly bought colours and hides used-up ones. */
  private refreshPalette(): void {
    if (this.state.panel !== 'colorPalette') return;
    this.add({ type: 'OpenPencilPanelEvent' });
    this.add({ type: 'OpenColorPalettePanelEvent' });
  }
}

const levelOf = (size: number) => brushSizes.find(({ width }) => width === size)?.level ?? 2;

function changeBy(event: DrawingToolsEvent): Partial<DrawingToolsState> {
  switch (event.type) {
    case 'OpenPencilPanelEvent':
      return { panel: 'pencil' };
    case 'OpenEraserPanelEvent':
      return { panel: 'eraser' };
    case 'OpenColorPalettePanelEvent':
      return { panel: 'colorPalette' };
    case 'PenSizePickedEvent':
      return { penSizeLevel: event.level, panel: 'pencil' };
    case 'EraserSizePickedEvent':
      return { eraserSizeLevel: event.level, panel: 'eraser' };
    case 'ColorPickedEvent':
      return { colorIndex: event.index, color: event.color, panel: 'colorPalette' };
  }
}
