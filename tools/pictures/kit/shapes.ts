import { type Art, art, down, freshId, glow, lit, type Placing, put, round } from './svg.ts';

/** Colours of a solid object: its bright upper side, its face, and the edge below that makes it look thick. */
export interface Candy {
  light: string;
  face: string;
  edge: string;
}

export const sky: Candy = { light: '#62C3FF', face: '#2196F3', edge: '#2479CE' };
export const leaf: Candy = { light: '#6BDB7E', face: '#2FB846', edge: '#1E8A33' };
export const cherry: Candy = { light: '#FF7088', face: '#E8385A', edge: '#A81C3C' };
export const slate: Candy = { light: '#6F73AE', face: '#5B5F97', edge: '#3F4276' };
export const pink: Candy = { light: '#FF84C8', face: '#F23D9A', edge: '#B01768' };
export const indigo: Candy = { light: '#7C87FF', face: '#5865F2', edge: '#3A45BF' };

const gradient = ({ light, face }: Candy) => down(light, face);

/** Returns a thick round button with an icon. The rim is for buttons that lie on pictures. */
export function disc(size: number, candy: Candy, icon?: Art, { rim = 0, share = 0.56 } = {}): Art {
  const middle = size / 2;
  const depth = size * 0.045;
  const r = middle - rim - depth / 2;
  const white = rim
    ? `<circle cx="${middle}" cy="${round(middle + depth / 2)}" r="${round(middle - depth / 2)}" fill="#fff"/>`
    : '';
  return art(
    size,
    size,
    `${white}<circle cx="${middle}" cy="${round(middle + depth / 2)}" r="${round(r)}" fill="${candy.edge}"/>` +
      `<circle cx="${middle}" cy="${round(middle - depth / 2)}" r="${round(r)}" fill="${gradient(candy)}"/>` +
      `<path d="M${round(middle - r * 0.72)} ${round(middle - r * 0.32)}A${round(r * 0.8)} ${round(r * 0.8)} 0 0 1 ${round(middle - r * 0.2)} ${round(middle - r * 0.8)}" fill="none" stroke="#fff" stroke-opacity=".5" stroke-width="${round(size * 0.05)}" stroke-linecap="round"/>` +
      (icon ? put(icon, middle, middle - depth / 2, size * share) : ''),
  );
}

/** Returns a rounded square or bar with the thick lower edge and bright upper edge of the game's buttons. */
export function plate(
  width: number,
  height: number,
  face: string,
  edge: string,
  { radius = 10, depth = 2, lip = 0.4, x = 0, y = 0 } = {},
): string {
  const rect = (dy: number, tall: number, fill: string, more = '') =>
    `<rect x="${round(x)}" y="${round(y + dy)}" width="${round(width)}" height="${round(tall)}" rx="${round(radius)}" fill="${fill}"${more}/>`;
  return (
    rect(depth, height - depth, edge) +
    rect(0, height - depth, '#fff') +
    rect(0, height - depth, face, ` fill-opacity="${1 - lip}"`) +
    `<path d="M${round(x)} ${round(y + radius + depth * 0.8)}a${radius} ${radius} 0 0 1 ${radius}-${radius}h${round(width - 2 * radius)}a${radius} ${radius} 0 0 1 ${radius} ${radius}V${round(y + height - depth - radius)}a${radius} ${radius} 0 0 1-${radius} ${radius}H${round(x + radius)}a${radius} ${radius} 0 0 1-${radius}-${radius}Z" fill="${face}"/>`
  );
}

/** Returns soft rays from a point, transparent at their ends. */
export function rays(
  cx: number,
  cy: number,
  radius: number,
  count: number,
  { colour = '#fff', strength = 0.5, turn = 0, start = 0.1 } = {},
): string {
  const paint = glow(
    cx,
    cy,
    radius,
    [colour, start, strength],
    [colour, 0.5, strength * 0.5],
    [colour, 1, 0],
  );
  const wedge = Math.PI / count;
  let d = '';
  for (let index = 0; index < count; index++) {
    const from = (index * 2 * Math.PI) / count + turn;
    const point = (angle: number) =>
      `${round(cx + Math.cos(angle) * radius)} ${round(cy + Math.sin(angle) * radius)}`;
    d += `M${round(cx)} ${round(cy)}L${point(from)} ${point(from + wedge)}Z`;
  }
  return `<path d="${d}" fill="${paint}"/>`;
}

/** Returns a four-pointed star with concave sides. */
export function sparkle(cx: number, cy: number, r: number, turn = 0): string {
  const at = (angle: number, reach: number) =>
    `${round(cx + Math.cos(angle + turn) * reach)} ${round(cy + Math.sin(angle + turn) * reach)}`;
  let d = `M${at(0, r)}`;
  for (let index = 0; index < 4; index++) {
    const angle = (index * Math.PI) / 2;
    d += `Q${at(angle + Math.PI / 4, r * 0.16)} ${at(angle + Math.PI / 2, r)}`;
  }
  return `${d}Z`;
}

export interface Cloth {
  light: string;
  face: string;
  edge: string;
  fold: string;
}
export const goldCloth: Cloth = { light: '#FFE98A', face: '#FFC72E', edge: '#D9820F', fold: '#B3600B' };
export const pinkCloth: Cloth = { light: '#FF8CC6', face: '#DC1C74', edge: '#A81460', fold: '#861049' };
export const redCloth: Cloth = { light: '#FF8B9C', face: '#E8385A', edge: '#A81C3C', fold: '#751029' };
export const orangeCloth: Cloth = { light: '#FFD08A', face: '#FF9A2E', edge: '#CC5F0B', fold: '#8F3F05' };
export const silverCloth: Cloth = { light: '#F4F6FF', face: '#C9D3EE', edge: '#8F9CC7', fold: '#65719E' };
export const copperCloth: Cloth = { light: '#F6BE93', face: '#D98A52', edge: '#A55A28', fold: '#743A14' };

/** Returns a ribbon with folded ends. `sag` bends its middle upwards. */
export function ribbon(width: number, height: number, cloth: Cloth, sag = 0.12): string {
  const bend = height * sag;
  const tail = Math.min(width * 0.13, height * 0.75);
  const inset = tail * 0.62;
  const body = height - bend - height * 0.14;
  const low = height * 0.14;
  const middle = width / 2;
  const left = inset;
  const right = width - inset;
  const band = (dy: number, tall: number) =>
    `M${round(left)} ${round(bend + dy)}Q${round(middle)} ${round(-bend + dy)} ${round(right)} ${round(bend + dy)}V${round(bend + dy + tall)}Q${round(middle)} ${round(tall - bend + dy)} ${round(left)} ${round(bend + dy + tall)}Z`;
  const side = (mirror: boolean) => {
    const p = (x: number, y: number) => `${round(mirror ? width - x : x)} ${round(y)}`;
    return `M${p(0, bend + low)}L${p(inset + tail * 0.5, bend + low)}L${p(inset + tail * 0.5, height)}L${p(0, height)}L${p(tail * 0.4, bend + low + (body + bend) / 2 - bend * 0.5)}Z`;
  };
  const fold = (mirror: boolean) => {
    const p = (x: number, y: number) => `${round(mirror ? width - x : x)} ${round(y)}`;
    return `M${p(inset, bend + body - 1)}L${p(inset + tail * 0.5, bend + body - 1)}L${p(inset + tail * 0.5, height)}Z`;
  };
  return (
    `<path d="${side(false)}${side(true)}" fill="${cloth.edge}"/><path d="${fold(false)}${fold(true)}" fill="${cloth.fold}"/>` +
    `<path d="${band(Math.max(1.5, height * 0.05), body)}" fill="${cloth.edge}"/>` +
    `<path d="${band(0, body)}" fill="${down(cloth.light, [cloth.face, 0.3], cloth.face)}"/>`
  );
}

/** Returns white paper in a frame, for canvases on which the app shows text. */
export function canvas(width: number, height: number): string {
  const line = Math.max(3, width * 0.06);
  const r = width * 0.14;
  return (
    `<rect y="3" width="${width}" height="${height - 3}" rx="${round(r)}" fill="#7A63CE"/>` +
    `<rect width="${width}" height="${height - 3}" rx="${round(r)}" fill="#B9A8F0"/>` +
    `<rect x="${round(line)}" y="${round(line)}" width="${round(width - 2 * line)}" height="${round(height - 3 - 2 * line)}" rx="${round(r * 0.65)}" fill="${lit('#fff', ['#fff', 0.6], '#E9EBFF')}"/>`
  );
}

/** A letter tile of the guessing board. */
export function tile(glyph: Art, size: number): string {
  return (
    `<rect y="${round(size * 0.05)}" width="${size}" height="${size}" rx="${round(size * 0.19)}" fill="#AFB7EB"/>` +
    `<rect width="${size}" height="${size}" rx="${round(size * 0.19)}" fill="#fff"/>${put(glyph, size / 2, size / 2, glyph.width)}`
  );
}

/** Returns the faint hand-drawn outlines of every backdrop. */
export function doodles(
  width: number,
  height: number,
  colour: string,
  opacity: number,
  { step = 84, size = 46, seed = 7 } = {},
): string {
  const names = [
    'M24 6l5.5 11.5L42 19l-9 9 2.5 13L24 35l-11.5 6L15 28 6 19l12.5-1.5Z',
    'M25 25c-1-3 4-4 5 0 1 6-8 8-11 2-3-8 5-14 13-12 10 3 11 15 5 21',
    'M8 40l3-11L33 7l8 8-22 22ZM29 11l8 8M11 29l8 8',
    'M24 41C10 32 5 24 7 16 9 8 20 7 24 16 28 7 39 8 41 16 43 24 38 32 24 41Z',
    'M7 38 5 14l11 10L24 9l8 15 11-10-2 24Z',
    'M27 4 12 27h10l-3 17L36 20H26Z',
    'M4 24 44 6 32 42 22 30ZM22 30 44 6M22 30l-3 11 6-6',
    'M24 13a11 11 0 1 0 .1 0M13 28Q0 36 6 38 16 40 36 24 46 14 40 13q-3-1-8 3',
  ];
  const chance = dice(seed);
  let body = '';
  let row = 0;
  for (let y = step / 2; y < height + step / 2; y += step, row++) {
    for (let x = row % 2 ? 0 : step / 2; x <= width + step / 4; x += step) {
      const name = names[Math.floor(chance() * names.length)]!;
      const turn = Math.round(chance() * 50 - 25);
      body += `<path transform="translate(${round(x)} ${round(y)}) rotate(${turn}) scale(${round(size / 48)}) translate(-24 -24)" d="${name}"/>`;
    }
  }
  return `<g fill="none" stroke="${colour}" stroke-opacity="${opacity}" stroke-width="2.6" stroke-linecap="round" stroke-linejoin="round">${body}</g>`;
}

/** Returns random numbers that are the same each time the pictures are made. */
export function dice(seed: number): () => number {
  let state = seed * 2654435761;
  return () => {
    state = (Math.imul(state ^ (state >>> 15), 2246822519) + 374761393) | 0;
    return ((state ^ (state >>> 13)) >>> 0) / 4294967296;
  };
}

/** Combines several stickers in one picture, given as [art, x, y, width, placing]. */
export function group(
  width: number,
  height: number,
  ...items: [piece: Art, x: number, y: number, size: number, placing?: Placing][]
): Art {
  return art(
    width,
    height,
    items.map(([piece, x, y, size, placing]) => put(piece, x, y, size, placing)).join(''),
  );
}

/** Returns our own shape with the look of a sticker. The path is both its outline and its body. */
export function cutShape(width: number, height: number, outline: string, body: string, rim = 3): Art {
  const margin = rim / 2;
  const drop = rim * 0.4;
  const id = freshId();
  return {
    x: -margin,
    y: -margin,
    width: width + 2 * margin,
    height: height + 2 * margin + drop,
    body:
      `<defs><path id="${id}" d="${outline}" stroke-width="${rim}" stroke-linejoin="round"/></defs>` +
      `<use href="#${id}" y="${round(drop)}" fill="#15123A" stroke="#15123A" opacity=".38"/><use href="#${id}" fill="#fff" stroke="#fff"/>${body}`,
  };
}
