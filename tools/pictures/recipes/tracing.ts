import type { Argb } from '../../../src/records/DrawingCommand.ts';
import type { Icon } from '../../drawings/icons.ts';
import { type Line, readLinePicture } from '../../drawings/linePicture.ts';
import { round } from '../kit/kit.ts';
import { enclosed } from './enclosed.ts';

const ink = '#2B2B45';
/** Distance between the points of a line, in picture units, that show which areas it encloses. */
const coarse = 0.2;

const shape = /<(path|circle|ellipse|rect)\b([^>]*)\/>/g;

const partsOf = (color: string) => {
  const digits = color.length === 4 ? color.replace(/[\da-f]/gi, '$&$&') : color;
  return digits.match(/[\da-f]{2}/gi)?.map((part) => Number.parseInt(part, 16)) ?? [255, 255, 255];
};
/** Returns a very light shade of the colour. Dark ones are lightened most, so that no page looks grey. */
function pale(parts: readonly number[]): string {
  const strength = Math.max(...parts) < 110 ? 0.18 : 0.32;
  return `rgb(${parts.map((part) => Math.round(255 - strength * (255 - part))).join(' ')})`;
}

/** Nearly black parts, such as pupils, stay dark. */
function paintOf(color: string): string {
  const parts = partsOf(color);
  return Math.max(...parts) < 80 ? ink : pale(parts);
}

function paintedShapes(body: string): string {
  const shapes = body.replace(/<(defs|clipPath|mask)\b[\s\S]*?<\/\1>/g, '');
  return [...shapes.matchAll(shape)]
    .map(([, tag, attributes = '']) => {
      const fill = /\sfill="([^"]*)"/.exec(attributes)?.[1];
      const form = attributes.replace(/\s(?:fill|stroke|opacity)[a-z-]*="[^"]*"/g, '');
      const isLine = fill === undefined && /\sstroke="/.test(attributes);
      return `<${tag}${form} fill="${isLine ? 'none' : paintOf(fill ?? '')}"/>`;
    })
    .join('');
}

const area = (line: Line) => `M${line.map(({ x, y }) => `${round(x)} ${round(y)}`).join('L')}Z`;

function paintedLines(body: string, paint: string): string {
  const areas = enclosed(readLinePicture(body, coarse)).map(area).join('');
  const lines = body.replace(/\s(stroke|fill|stroke-width|stroke-linecap|stroke-linejoin)="[^"]*"/g, '');
  return `${areas && `<path d="${areas}" fill="${paint}" stroke="none"/>`}<g fill="none">${lines}</g>`;
}

/**
 * Rounds the coordinates, whose digits can't be seen. Arcs stay, since their flags may have no space before the next
 * number.
 */
const lean = (path: string) =>
  /a/i.test(path) ? path : path.replace(/\d*\.\d+/g, (digits) => `${Math.round(10 * Number(digits)) / 10} `);

function paintedSilhouette(body: string, paint: string): string {
  const paths = [...body.matchAll(/\sd="([^"]*)"/g)].map(([, d = '']) => `<path d="${lean(d)}"/>`);
  return `<g fill="${paint}">${paths.join('')}</g>`;
}

/** Width of the outline as a fraction of the picture's width. */
const outlineWidths = { lines: 1.3 / 24, colored: 0.8 / 32, silhouette: 9 / 512 };

/**
 * Returns a picture like in a colouring book: outlines that are easy to follow, lightly coloured. Coloured pictures
 * keep their own colours, others get that of the word.
 */
export function outlined({ kind, body, width }: Icon, color: Argb | undefined): string {
  const paint = pale([16, 8, 0].map((shift) => ((color ?? 0) >>> shift) & 255));
  const shapes = {
    lines: () => paintedLines(body, paint),
    colored: () => paintedShapes(body),
    silhouette: () => paintedSilhouette(body, paint),
  };
  const stroke = round(outlineWidths[kind] * width);
  return `<g stroke="${ink}" stroke-width="${stroke}" stroke-linecap="round" stroke-linejoin="round">${shapes[kind]()}</g>`;
}
