import type { Argb } from '../../records/DrawingCommand';
import type { DrawingEvent } from '../drawingEvents';
import type { PenHandlers } from '../PointerLayer';
import type { DrawingToolsBloc } from './DrawingToolsBloc';
import type { DrawingToolType } from './DrawingToolTray';

/** Sends the pen's moves to a drawing screen's state holder. */
export function penHandlers(send: (event: DrawingEvent) => void): PenHandlers {
  return {
    onPenDown: (position) => send({ type: 'PenDownEvent', position }),
    onPenMove: (delta) => send({ type: 'PenMoveEvent', delta }),
    onPenUp: () => send({ type: 'PenUpEvent' }),
    onPenCancel: () => send({ type: 'PenCancelEvent' }),
  };
}

/** Sends taps in the tool panel to the tray's and the drawing screen's state holders. */
export function toolHandlers(tools: DrawingToolsBloc, send: (event: DrawingEvent) => void) {
  return {
    onToolSelected(tool: DrawingToolType) {
      switch (tool) {
        case 'pencil':
          tools.add({ type: 'OpenPencilPanelEvent' });
          return send({ type: 'PenToolEvent' });
        case 'eraser':
          tools.add({ type: 'OpenEraserPanelEvent' });
          return send({ type: 'EraserToolEvent' });
        case 'color':
          tools.add({ type: 'OpenColorPalettePanelEvent' });
          return send({ type: 'ReapplyPenSizeEvent' });
        case 'undo':
          return send({ type: 'UndoEvent' });
        case 'trash':
          return send({ type: 'TrashEvent' });
      }
    },
    onSizeSelected(tool: 'pencil' | 'eraser', level: number, width: number) {
      if (tool === 'pencil') {
        tools.add({ type: 'PenSizePickedEvent', level });
        send({ type: 'PenSizeEvent', width });
      } else {
        tools.add({ type: 'EraserSizePickedEvent', level });
        send({ type: 'EraserSizeEvent', width });
      }
    },
    onColorSelected(index: number, color: Argb) {
      tools.add({ type: 'ColorPickedEvent', index, color });
      send({ type: 'PenColorEvent', color });
    },
  };
}
