import emojiSet from '@iconify-json/fluent-emoji/icons.json' with { type: 'json' };
import { type Art, freshId, withOwnIds } from './svg.ts';

const icons = emojiSet.icons as Record<string, { body: string }>;

const paint =
  /\s(fill|stroke|filter|mask|clip-path|style|(fill-|stroke-)?opacity|stroke-(width|linecap|linejoin|miterlimit))="[^"]*"/g;

/** The outline of everything in a body, each part once, without colours. */
function silhouette(body: string): string {
  const bare = body
    .replace(/<(defs|linearGradient|radialGradient|filter|mask|clipPath)\b.*?<\/\1>/gs, '')
    .replace(paint, '');
  if (/<g[^>]*transform/.test(bare)) return bare;
  const parts = bare.match(/<(?!\/?g\b)[^>]+>/g) ?? [];
  return [...new Set(parts)].join('');
}

/** A picture of the emoji set as it is: for small sizes, and inside avatars. */
export function plain(name: string, recolour?: (colour: string) => string): Art {
  const icon = icons[name];
  if (!icon) throw new Error(`The emoji set has no "${name}"`);
  const body = recolour ? icon.body.replace(/#[0-9a-f]{3,6}\b/gi, (found) => recolour(found)) : icon.body;
  return { x: 0, y: 0, width: 32, height: 32, body: withOwnIds(body) };
}

/**
 * The sticker cut: the silhouette in shadow a little lower, the silhouette in white with a rim,
 * then the picture. It makes pictures of any origin one family, and readable on any ground.
 */
export function sticker(name: string, recolour?: (colour: string) => string): Art {
  const picture = plain(name, recolour);
  return cut(picture, silhouette(icons[name]!.body));
}

export function cut(picture: Art, outline: string, rim = 3): Art {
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

/** Turns the hue of every colour, and scales its strength and its brightness. */
export function shifted(degrees: number, strength = 1, brightness = 1): (colour: string) => string {
  return (colour) => {
    const long =
      colour.length === 4 ? `#${[...colour.slice(1)].map((digit) => digit + digit).join('')}` : colour;
    if (long.length !== 7) return colour;
    const [r = 0, g = 0, b = 0] = [1, 3, 5].map((at) => Number.parseInt(long.slice(at, at + 2), 16) / 255);
    const max = Math.max(r, g, b);
    const min = Math.min(r, g, b);
    const light = (max + min) / 2;
    const spread = max - min;
    const full = spread === 0 ? 0 : spread / (1 - Math.abs(2 * light - 1));
    let hue = 0;
    if (spread > 0) {
      if (max === r) hue = ((g - b) / spread) % 6;
      else if (max === g) hue = (b - r) / spread + 2;
      else hue = (r - g) / spread + 4;
    }
    const turned = (((hue * 60 + degrees) % 360) + 360) % 360;
    const soft = Math.min(1, full * strength);
    const bright = Math.min(0.97, light * brightness);
    const channel = (n: number) => {
      const k = (n + turned / 30) % 12;
      const value = bright - soft * Math.min(bright, 1 - bright) * Math.max(-1, Math.min(k - 3, 9 - k, 1));
      return Math.round(value * 255)
        .toString(16)
        .padStart(2, '0');
    };
    return `#${channel(0)}${channel(8)}${channel(4)}`;
  };
}
