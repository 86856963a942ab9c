import { createRequire } from 'node:module';
import { type Art, freshId, round, withOwnIds } from './svg.ts';

const { icons } = createRequire(import.meta.url)('@iconify-json/fluent-emoji/icons.json') as {
  icons: Record<string, { body: string }>;
};

const paint =
  /\s(fill|stroke|filter|mask|clip-path|style|(fill-|stroke-)?opacity|stroke-(width|linecap|linejoin|miterlimit))="[^"]*"/g;

/** Returns the outline of a picture, each part once, without colours. */
function silhouette(body: string): string {
  const bare = body
    .replace(/<(defs|linearGradient|radialGradient|filter|mask|clipPath)\b.*?<\/\1>/gs, '')
    .replace(paint, '');
  if (/<g[^>]*transform/.test(bare)) return bare;
  const parts = bare.match(/<(?!\/?g\b)[^>]+>/g) ?? [];
  return [...new Set(parts)].join('');
}

/**
 * Leaves out half of the steps in the set's filters, since browsers run each of them and keep its result: copies, blends
 * with nothing, and the sharpening of edges, which makes them ragged at small sizes.
 */
const simplified = (body: string): string =>
  body
    .replace(/<feColorMatrix in="SourceAlpha"[^>]*><feOffset/g, '<feOffset in="SourceAlpha"')
    .replaceAll('in2="hardAlpha"', 'in2="SourceAlpha"')
    .replace(/<feFlood [^>]*result="BackgroundImageFix"\/>/g, '')
    .replace(/\/><feBlend in2="BackgroundImageFix"/g, '')
    .replace(
      /<feBlend in="SourceGraphic" in2="BackgroundImageFix" result="shape"\/>(.*?<\/filter>)/gs,
      (_, steps: string) => steps.replace('in2="shape"', 'in2="SourceGraphic"'),
    );

/** Returns a picture of the emoji set without the look of a sticker: for small sizes, and inside avatars. */
export function plain(name: string, recolour?: (colour: string) => string): Art {
  const icon = icons[name];
  if (!icon) throw new Error(`The emoji set has no "${name}"`);
  const simple = simplified(icon.body);
  const body = recolour ? repainted(simple, recolour) : simple;
  return { x: 0, y: 0, width: 32, height: 32, body: withOwnIds(body) };
}

/** Colours appear as #rrggbb in paints and as fractions in the inner shadows. */
function repainted(body: string, recolour: (colour: string) => string): string {
  return body
    .replace(/#[0-9a-f]{3,6}\b(?!\))/gi, (found) => recolour(found))
    .replace(
      /values="0 0 0 0 ([\d.]+) 0 0 0 0 ([\d.]+) 0 0 0 0 ([\d.]+) 0 0 0 ([\d.]+) 0"/g,
      (_, red: string, green: string, blue: string, alpha: string) => {
        const hex = [red, green, blue].map((share) =>
          Math.round(Number(share) * 255)
            .toString(16)
            .padStart(2, '0'),
        );
        const [r, g, b] = [1, 3, 5].map((at) =>
          round(Number.parseInt(recolour(`#${hex.join('')}`).slice(at, at + 2), 16) / 255),
        );
        return `values="0 0 0 0 ${r} 0 0 0 0 ${g} 0 0 0 0 ${b} 0 0 0 ${alpha} 0"`;
      },
    );
}

/**
 * Gives a picture the look of a sticker: a shadow slightly lower, a white rim, then the picture. With it pictures of
 * any origin match, and can be seen on any background.
 */
export function sticker(name: string, recolour?: (colour: string) => string): Art {
  const picture = plain(name, recolour);
  return cut(picture, silhouette(icons[name]!.body));
}

/** Width of a sticker's rim. */
const rim = 3;

function cut(picture: Art, outline: string): Art {
  const id = freshId();
  const margin = rim / 2 + 0.5;
  return {
    x: picture.x - margin,
    y: picture.y - margin,
    width: picture.width + 2 * margin,
    height: picture.height + 2 * margin + 1,
    body:
      `<defs><g id="${id}" stroke-width="${rim}" stroke-linejoin="round" stroke-linecap="round">${outline}</g></defs>` +
      `<use href="#${id}" y="1.2" fill="#15123A" stroke="#15123A" opacity=".38"/>` +
      `<use href="#${id}" fill="#fff" stroke="#fff"/>${picture.body}`,
  };
}

type Hsl = [hue: number, strength: number, light: number];

function toHsl(colour: string): Hsl | undefined {
  const long =
    colour.length === 4 ? `#${[...colour.slice(1)].map((digit) => digit + digit).join('')}` : colour;
  if (long.length !== 7) return undefined;
  const [r = 0, g = 0, b = 0] = [1, 3, 5].map((at) => Number.parseInt(long.slice(at, at + 2), 16) / 255);
  const max = Math.max(r, g, b);
  const spread = max - Math.min(r, g, b);
  const light = max - spread / 2;
  if (spread === 0) return [0, 0, light];
  const sixth = max === r ? (g - b) / spread : max === g ? (b - r) / spread + 2 : (r - g) / spread + 4;
  return [(sixth * 60 + 360) % 360, spread / (1 - Math.abs(2 * light - 1)), light];
}

function toHex([hue, strength, light]: Hsl): string {
  const channel = (n: number) => {
    const k = (n + (((hue % 360) + 360) % 360) / 30) % 12;
    const value = light - strength * Math.min(light, 1 - light) * Math.max(-1, Math.min(k - 3, 9 - k, 1));
    return Math.round(value * 255)
      .toString(16)
      .padStart(2, '0');
  };
  return `#${channel(0)}${channel(8)}${channel(4)}`;
}

export interface Shift {
  hue?: number;
  /** If set, all colours get this hue. */
  to?: number;
  strength?: number;
  brightness?: number;
}

/** Recolours a picture: its yellow parts in one way, everything else in another. */
export function recoloured(yellow: Shift, others: Shift = {}): (colour: string) => string {
  return (colour) => {
    const hsl = toHsl(colour);
    if (!hsl) return colour;
    const [from, much, light] = hsl;
    const {
      hue = 0,
      to = from + hue,
      strength = 1,
      brightness = 1,
    } = from > 18 && from < 75 ? yellow : others;
    return toHex([to, Math.min(1, much * strength), Math.min(0.97, light * brightness)]);
  };
}
