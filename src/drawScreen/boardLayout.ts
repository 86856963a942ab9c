import { boardRatio } from '../drawing/boardRatio';

/** The space below the title row, in screen pixels. */
export interface AvailableSpace {
  readonly width: number;
  readonly height: number;
  /** Screen pixels per design pixel, measured by the screen's height. */
  readonly unit: number;
  readonly isTablet: boolean;
  readonly hasSuggestedColors: boolean;
}

export interface BoardLayout {
  readonly boardWidth: number;
  readonly boardHeight: number;
  readonly toolsHeight: number;
  /** True if the main button has its own row under the tools. Otherwise it is in the tray. */
  readonly roomForButton: boolean;
}

const buttonHeight = 50;

/** Fits board, tools and main button into the available space. The tools keep their height; the board shrinks. */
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
