import { boardRatio } from '../drawing/boardRatio';

/** The space below the title row, in screen pixels. */
export interface AvailableSpace {
  readonly width: number;
  readonly height: number;
  /** Screen pixels to one design pixel of the screen's height. */
  readonly unit: number;
  readonly isTablet: boolean;
  readonly hasSuggestedColors: boolean;
}

export interface BoardLayout {
  readonly boardWidth: number;
  readonly boardHeight: number;
  readonly toolsHeight: number;
  /** The main button has a row of its own under the tools; else it stands in the tray. */
  readonly roomForButton: boolean;
}

const buttonHeight = 50;

/** Fits board, tools and main button into their room. The tools keep their full height, the board gives way. */
export function boardLayout(space: AvailableSpace): BoardLayout {
  const { width, height, unit, isTablet } = space;
  const toolsHeight = (space.hasSuggestedColors ? 126 : 115) * unit;
  const tallest = height - Math.max(toolsHeight, isTablet ? 130 * unit : 0);
  const boardHeight = Math.max(0, Math.min(width / boardRatio, tallest));
  return {
    boardWidth: boardHeight * boardRatio,
    boardHeight,
    toolsHeight,
    roomForButton: !isTablet && height - boardHeight - toolsHeight >= buttonHeight * unit,
  };
}
