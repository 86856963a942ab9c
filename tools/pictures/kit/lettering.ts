import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import opentype from 'opentype.js';
import { type Art, art, between, down, freshId, round } from './svg.ts';

// Lettering is drawn as outlines, so that no screen waits for a font.
const file = readFileSync(
  createRequire(import.meta.url).resolve('@fontsource/lilita-one/files/lilita-one-latin-400-normal.woff'),
);
const font = opentype.parse(
  file.buffer.slice(file.byteOffset, file.byteOffset + file.byteLength) as ArrayBuffer,
);

export interface Coats {
  /** Colours of the letters from top to bottom. Four colours look glossy. */
  face: [top: string, upper: string, lower: string, bottom: string] | string;
  rim: [top: string, bottom: string];
  ground: string;
}

const gold: Coats = {
  face: ['#FFF7B0', '#FFE14D', '#FFC21F', '#FF8A1F'],
  rim: ['#9A63FF', '#5A2BE0'],
  ground: '#15113B',
};
export const ice: Coats = {
  face: ['#E4F8FF', '#8FDCFF', '#4DB8FF', '#2479CE'],
  rim: ['#7A6BFF', '#3B2BB0'],
  ground: '#15113B',
};

export interface Layout {
  /** Height of the line's middle above its ends, in letter heights. Negative values bend it down. */
  arch?: number;
  /** Degrees by which neighbouring letters lean towards each other. */
  bounce?: number;
  /** Share by which letters grow towards both ends of the line. */
  swell?: number;
  slant?: number;
  /** Additional space between letters, in letter heights. */
  spacing?: number;
}

interface Outline {
  letters: string[];
  box: { x1: number; y1: number; x2: number; y2: number };
}

/** Returns the outlines of one row of letters, a hundred units high. */
function outline(
  text: string,
  { arch = 0, bounce = 0, swell = 0, slant = 0, spacing = 0.02 }: Layout,
): Outline {
  const glyphs = font.stringToGlyphs(text);
  const scale = 100 / font.unitsPerEm;
  const advances = glyphs.map((glyph, index) => {
    const next = glyphs[index + 1];
    const kerning = next ? font.getKerningValue(glyph, next) : 0;
    const share = glyphs.length > 1 ? Math.abs((index / (glyphs.length - 1)) * 2 - 1) : 0;
    const size = 1 + swell * share ** 2;
    return { size, width: ((glyph.advanceWidth ?? 0) + kerning) * scale * size + spacing * 100 };
  });
  const length = advances.reduce((sum, { width }) => sum + width, 0);
  const box = { x1: Infinity, y1: Infinity, x2: -Infinity, y2: -Infinity };
  const letters: string[] = [];
  let x = 0;
  glyphs.forEach((glyph, index) => {
    const { size, width } = advances[index]!;
    const middle = x + width / 2;
    const across = (middle / length) * 2 - 1;
    const rise = -arch * 100 * (1 - across ** 2);
    const lean = (across * arch * 200 * 100) / length + (index % 2 ? bounce : -bounce);
    const angle = (lean * Math.PI) / 180;
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    const half = (glyph.advanceWidth ?? 0) * scale * size * 0.5;
    const waist = 35;
    const place = (px: number, py: number): string => {
      const dx = px * size - half - (py * slant) / 100;
      const dy = py * size + waist;
      const ox = middle + dx * cos - dy * sin;
      const oy = rise - waist + dx * sin + dy * cos;
      box.x1 = Math.min(box.x1, ox);
      box.x2 = Math.max(box.x2, ox);
      box.y1 = Math.min(box.y1, oy);
      box.y2 = Math.max(box.y2, oy);
      return `${round(ox)} ${round(oy)}`;
    };
    const path = glyph.getPath(0, 0, 100).commands.map((command) => {
      if (command.type === 'Z') return 'Z';
      if (command.type === 'C')
        return `C${place(command.x1, command.y1)} ${place(command.x2, command.y2)} ${place(command.x, command.y)}`;
      if (command.type === 'Q') return `Q${place(command.x1, command.y1)} ${place(command.x, command.y)}`;
      return `${command.type}${place(command.x, command.y)}`;
    });
    if (path.length > 0) letters.push(path.join(''));
    x += width;
  });
  return { letters, box };
}

export interface LetteringStyle extends Layout {
  coats?: Coats;
  /** Thickness of the coloured and of the white outline, in picture units. */
  rim?: number;
  white?: number;
  drop?: number;
}

/**
 * Returns display lettering that fills the given size: glossy letters with a white, a coloured and a dark outline.
 */
export function lettering(
  text: string | string[],
  width: number,
  height: number,
  style: LetteringStyle = {},
): Art {
  const { coats = gold, rim = height > 44 ? 13 : 10, white = height > 44 ? 5 : 4, drop = rim * 0.38 } = style;
  const rows = (typeof text === 'string' ? [text] : text).map((row) => outline(row, style));
  const room = { width: width - rim, height: height - rim - drop };
  const gap = rows.length > 1 ? white * 0.9 : 0;
  const share = (room.height - gap * (rows.length - 1)) / rows.length;
  let top = rim / 2;
  const letters: string[] = [];
  const fits = rows.map(({ box }) => Math.min(room.width / (box.x2 - box.x1), share / (box.y2 - box.y1)));
  const used = rows.reduce((sum, { box }, index) => sum + (box.y2 - box.y1) * fits[index]!, 0);
  top += (room.height - used - gap * (rows.length - 1)) / 2;
  rows.forEach(({ letters: paths, box }, index) => {
    const scale = fits[index]!;
    const left = width / 2 - ((box.x1 + box.x2) / 2) * scale;
    const base = top - box.y1 * scale;
    letters.push(...paths.map((path) => moved(path, scale, left, base)));
    top += (box.y2 - box.y1) * scale + gap;
  });
  const id = freshId();
  const face = typeof coats.face === 'string' ? coats.face : gloss(coats.face);
  const edge = between(0, 0, 0, height, ...coats.rim);
  return art(
    width,
    height,
    `<defs><g id="${id}">${letters.map((d) => `<path d="${d}"/>`).join('')}</g></defs><g stroke-linejoin="round">` +
      `<use href="#${id}" y="${round(drop)}" fill="${coats.ground}" stroke="${coats.ground}" stroke-width="${rim}"/>` +
      `<use href="#${id}" fill="${edge}" stroke="${edge}" stroke-width="${rim}"/>` +
      (white ? `<use href="#${id}" fill="#fff" stroke="#fff" stroke-width="${white}"/>` : '') +
      `<use href="#${id}" fill="${face}"/></g>`,
  );
}

const gloss = ([top, upper, lower, bottom]: [string, string, string, string]) =>
  down([top, 0], [upper, 0.54], [lower, 0.55], [bottom, 1]);

function moved(path: string, scale: number, dx: number, dy: number): string {
  return path.replace(
    /(-?[\d.]+) (-?[\d.]+)/g,
    (_, x: string, y: string) => `${round(Number(x) * scale + dx)} ${round(Number(y) * scale + dy)}`,
  );
}

/** Returns plain centred letters in one colour: for pills, tiles and ribbons. */
export function letters(
  text: string,
  width: number,
  height: number,
  fill: string,
  layout: Layout & { edge?: string; thickness?: number } = {},
): Art {
  const { letters: paths, box } = outline(text, layout);
  const scale = Math.min(width / (box.x2 - box.x1), height / (box.y2 - box.y1));
  const left = width / 2 - ((box.x1 + box.x2) / 2) * scale;
  const base = height / 2 - ((box.y1 + box.y2) / 2) * scale;
  const d = paths.map((path) => moved(path, scale, left, base)).join('');
  const { edge, thickness = 2 } = layout;
  const coat = edge
    ? `<path d="${d}" fill="${edge}" stroke="${edge}" stroke-width="${thickness}" stroke-linejoin="round"/>`
    : '';
  return art(width, height, `${coat}<path d="${d}" fill="${fill}"/>`);
}
