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

/**
 * The smallest size that a drawing can store besides 0. With 0 the scale of a stroke would be unknown, and a line on a
 * larger board could need more points than fit into memory.
 */
const minPenSize = 0.1;

export function strokeWith(
  { color, penSize, eraserSize, erasing }: PenTools,
  points: Stroke['points'],
  scale = 1,
): Stroke {
  const size = Math.max(minPenSize, erasing ? eraserSize : penSize);
  return { points, color: erasing ? WHITE : color, width: size * scale, penSize: size, isEraser: erasing };
}
