import { type Art, art, finished, framed, glow, put, round, sticker } from '../kit/kit.ts';

const bulb = (x: number, y: number) =>
  `<g transform="translate(${round(x)} ${round(y)})" stroke-linecap="round"><circle r="15" cy="8" fill="${glow(0, 8, 15, ['#FFE9A8', 0, 0.75], ['#FFC72E', 1, 0])}"/><path d="M0-1V2" stroke="#8E7BE8" stroke-width="5"/><path d="M0 3C4.5 6.5 4.5 13 0 13S-4.5 6.5 0 3Z" fill="#FFE08A" stroke="#FFF6D8" stroke-width="1.2"/></g>`;

const pegShape = 'M-5-13Q-5-16-2-16H2Q5-16 5-13V13Q5 16 2 16H-2Q-5 16-5 13Z';
const peg = (x: number, y: number) =>
  `<g transform="translate(${round(x)} ${round(y)})"><path d="${pegShape}" fill="#15123A" opacity=".35" transform="translate(0 2)"/><path d="${pegShape}" fill="#FFC72E" stroke="#fff" stroke-width="2"/><path d="M-2.5-11V10" stroke="#FFF0B0" stroke-width="2"/><path d="M-4.5-1H4.5" stroke="#C98A00" stroke-width="2.6"/></g>`;

/** A sheet with its upper left corner at (x, y), turned about the middle of its upper edge. */
function sheet(x: number, y: number, width: number, height: number, tilt: number, drawing: string): string {
  const paper = (down: number, paint: string) =>
    `<rect x="${x}" y="${y + down}" width="${width}" height="${height}" rx="${width < 100 ? 12 : 20}" ${paint}/>`;
  return `<g transform="rotate(${tilt} ${x + width / 2} ${y})">${paper(7, 'fill="#08062A" opacity=".4"')}${paper(4, 'fill="#AFB7EB"')}${paper(0, 'fill="#fff"')}${drawing}</g>`;
}

const drawn = (name: string, x: number, y: number, width: number, height: number, tilt: number) =>
  sheet(x, y, width, height, tilt, put(finished(`drawn/${name}`), x + width / 2, y + 42, width - 12));

/** The line hangs between points that are 410 apart, the first one at -10. */
const step = 410;
const lineAt = (top: number, sag: number) => (x: number) => {
  const share = ((((x + 10) % step) + step) % step) / step;
  return top + 4 * sag * share * (1 - share);
};
const lineThrough = (top: number, sag: number) => {
  const arcs = [-420, -10, 400].map((x) => `Q${x + step / 2} ${top + 2 * sag} ${x + step} ${top}`).join('');
  return `<path fill="none" stroke="#8E7BE8" stroke-width="3" d="M-420 ${top}${arcs}"/>`;
};

/** Wider than a phone, so that the line goes on in wide windows: the phone's left edge is at 0. */
function hangingLine(
  height: number,
  top: number,
  sag: number,
  bulbs: number[],
  pegs: number[],
  sheets: string,
): Art {
  const yAt = lineAt(top, sag);
  const hung = pegs.map((x) => peg(x, yAt(x) - 1.5)).join('');
  const lights = bulbs.map((x) => bulb(x, yAt(x))).join('');
  return { ...art(640, height, lineThrough(top, sag) + lights + sheets + hung), x: -125, y: -8 };
}

const cat =
  '<g fill="none" stroke-linecap="round" stroke-linejoin="round" stroke-width="9"><path stroke="#34AAFF" d="M132 276C112 246 112 206 127 182L121 138 154 158C178 148 212 148 236 158L266 136 261 180C270 196 271 218 263 240"/><path stroke="#FF8A1F" d="M186 152v17M204 152v17"/><path stroke="#2A1B5E" stroke-width="11" d="M163 204v3M221 204v3"/><path stroke="#FF5FA8" stroke-width="8" d="M182 226q10 9 20 0"/></g>';

/** Canvases that hang on a line with lights, and the friends around them. */
export const canvasLines = {
  'groups/lights': () =>
    hangingLine(
      158,
      22,
      24,
      [-105, -62, -28, 6, 90, 300, 384, 418, 452, 495],
      [28, 64, 326, 362],
      drawn('cactus', 8, 40, 76, 84, -4) + drawn('rocket', 306, 40, 76, 84, 4),
    ),
  'groups/canvases': () =>
    hangingLine(
      158,
      10,
      18,
      [-105, -62, -28, 14, 100, 195, 290, 376, 418, 452, 495],
      [36, 76, 128, 168, 222, 262, 314, 354],
      drawn('cactus', 16, 23, 80, 86, -4) +
        drawn('octopus', 108, 29, 80, 86, -1) +
        drawn('snail', 202, 29, 80, 86, 2) +
        drawn('rocket', 294, 23, 80, 86, 4),
    ),
  'groups/shared_canvas': () => ({
    ...art(
      270,
      296,
      sheet(88, 54, 214, 250, 0, cat) +
        peg(136, 44) +
        peg(254, 44) +
        put(finished('pencilo'), 287, 186, 112, { tilt: 24 }),
    ),
    x: 80,
    y: 26,
  }),
  'groups/face_cool': () => framed(sticker('smiling-face-with-sunglasses'), 72),
  'groups/face_starry': () => framed(sticker('star-struck'), 72),
  'groups/face_wink': () => framed(sticker('winking-face'), 72),
};
