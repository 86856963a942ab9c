import { BLACK, WHITE } from '../records/DrawingCommand';
import type { PenTools } from '../records/UnsentBoard';
import type { PenAction } from './CommandRecorder';
import type { Stroke } from './Stroke';

/** The tools of a new drawing. */
export const firstTools: PenTools = { color: BLACK, penSize: 8, eraserSize: 8, erasing: false };

/** Returns the tools after a pen action. */
export function toolsAfter(tools: PenTools, action: PenAction): PenTools {
  switch (action.type) {
    case 'setPenSize':
      return { ...tools, penSize: action.size, erasing: false };
    case 'setEraserSize':
      return { ...tools, eraserSize: action.size, erasing: true };
    case 'setPenColor':
      return { ...tools, color: action.color };
    case 'activateEraser':
      return { ...tools, erasing: true };
    case 'activatePen':
      return { ...tools, erasing: false };
    default:
      return tools;
  }
}

export function strokeWith(
  { color, penSize, eraserSize, erasing }: PenTools,
  points: Stroke['points'],
  scale = 1,
): Stroke {
  const size = erasing ? eraserSize : penSize;
  return { points, color: erasing ? WHITE : color, width: size * scale, penSize: size, isEraser: erasing };
}
