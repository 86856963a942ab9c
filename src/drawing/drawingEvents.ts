import type { Argb, BoardPoint } from '../records/DrawingCommand';
import type { DrawingController } from './DrawingController';

/** The canvas and tool tray events that every drawing screen handles. */
export type DrawingEvent =
  | { readonly type: 'PenDownEvent'; readonly position: BoardPoint }
  | { readonly type: 'PenMoveEvent'; readonly delta: BoardPoint }
  | { readonly type: 'PenUpEvent' }
  | { readonly type: 'PenCancelEvent' }
  | { readonly type: 'PenColorEvent'; readonly color: Argb }
  | { readonly type: 'PenSizeEvent'; readonly width: number }
  | { readonly type: 'ReapplyPenSizeEvent' }
  | { readonly type: 'EraserSizeEvent'; readonly width: number }
  | { readonly type: 'PenToolEvent' }
  | { readonly type: 'EraserToolEvent' }
  | { readonly type: 'UndoEvent' }
  | { readonly type: 'TrashEvent' };

/** Applies the event to the drawing. Screens add what else it means to them. */
export function applyDrawingEvent(controller: DrawingController, event: DrawingEvent): void {
  switch (event.type) {
    case 'PenDownEvent':
      controller.penDown(event.position);
      break;
    case 'PenMoveEvent':
      controller.movePen(event.delta);
      break;
    case 'PenUpEvent':
      controller.penUp();
      break;
    case 'PenCancelEvent':
      controller.cancelStroke();
      break;
    case 'PenColorEvent':
      controller.setPenColor(event.color);
      break;
    case 'PenSizeEvent':
      controller.setPenSize(event.width);
      break;
    case 'ReapplyPenSizeEvent':
      controller.setPenSize(controller.tools.penSize);
      break;
    case 'EraserSizeEvent':
      controller.setEraserSize(event.width);
      break;
    case 'PenToolEvent':
      controller.activatePen();
      break;
    case 'EraserToolEvent':
      controller.activateEraser();
      break;
    case 'UndoEvent':
      controller.undo();
      break;
    case 'TrashEvent':
      controller.trash();
      break;
  }
}
