import { svgPathProperties } from 'svg-path-properties';
import type { BoardPoint } from '../../src/records/DrawingCommand.ts';

/** One line of a picture, as points that lie close together. */
export type Line = readonly BoardPoint[];

/**
 * Reads the lines of an icon made of stroked shapes, in the order in which it lists them. Points of a line are
 * `step` picture units apart; the pictures are 24 units wide.
 */
export function readLinePicture(body: string, step = 0.04): Line[] {
  return [...body.matchAll(/<(path|circle|ellipse|rect|line|polyline|polygon)\b([^>]*)>/g)].flatMap(
    ([, shape, attributes]) => {
      const values = new Map(
        [...attributes!.matchAll(/([\w-]+)="([^"]*)"/g)].map(([, name, value]) => [name!, value!]),
      );
      if (values.has('transform')) throw new Error('Turned shapes are not understood');
      return linesOf(pathOf(shape!, values), step);
    },
  );
}

function pathOf(shape: string, values: ReadonlyMap<string, string>): string {
  const value = (name: string, otherwise = 0) => Number(values.get(name) ?? otherwise);
  switch (shape) {
    case 'path':
      return values.get('d') ?? '';
    case 'circle':
    case 'ellipse': {
      const rx = value('rx', value('r'));
      const ry = value('ry', value('r'));
      return `M${value('cx')} ${value('cy') - ry}a${rx} ${ry} 0 0 0 0 ${2 * ry}a${rx} ${ry} 0 0 0 0 ${-2 * ry}`;
    }
    case 'rect': {
      const [x, y, width, height] = [value('x'), value('y'), value('width'), value('height')];
      const r = Math.min(value('rx', value('ry')), width / 2, height / 2);
      const corner = (dx: number, dy: number) => (r ? `a${r} ${r} 0 0 1 ${dx} ${dy}` : '');
      return `M${x + r} ${y}h${width - 2 * r}${corner(r, r)}v${height - 2 * r}${corner(-r, r)}h${2 * r - width}${corner(-r, -r)}v${2 * r - height}${corner(r, -r)}`;
    }
    case 'line':
      return `M${value('x1')} ${value('y1')}L${value('x2')} ${value('y2')}`;
    default:
      return `M${values.get('points')}${shape === 'polygon' ? 'z' : ''}`;
  }
}

/** Splits a path into lines: the pen is lifted wherever a piece doesn't start at the end of the one before. */
function linesOf(path: string, step: number): Line[] {
  const lines: BoardPoint[][] = [];
  for (const part of new svgPathProperties(path).getParts()) {
    let line = lines[lines.length - 1];
    const end = line?.[line.length - 1];
    if (!line || !end || distance(end, part.start) > 0.001) {
      line = [{ x: part.start.x, y: part.start.y }];
      lines.push(line);
    }
    const steps = Math.ceil(part.length / step);
    for (let i = 1; i < steps; i++) {
      const { x, y } = part.getPointAtLength((part.length * i) / steps);
      line.push({ x, y });
    }
    line.push({ x: part.end.x, y: part.end.y });
  }
  return lines;
}

export const distance = (a: BoardPoint, b: BoardPoint): number => Math.hypot(a.x - b.x, a.y - b.y);
