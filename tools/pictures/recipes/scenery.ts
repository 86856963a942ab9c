/*
 * Supplies decoration from finished drawings and emoji stickers. Variants for another time of day
 * or theme come from replacing text in a drawing's body, so they keep its shapes and size.
 */
import { type Art, finished, framed, sticker } from '../kit/kit.ts';

/** Colours of the town by day, each replacing one of the night. */
const dayColours: Readonly<Record<string, string>> = {
  '#4E3CA8': '#E9EBFC',
  '#7B67DA': '#EFF1FE',
  '#6350C2': '#DFE3F9',
  '#2A2562': '#E2E5FA',
  '#221E56': '#E2E5FA',
  '#41378C': '#D3D8F5',
  '#5A4CB0': '#DDE1F8',
  '#FFD36B': '#FFFFFF',
  '#151338': '#D9DDF6',
  'opacity=".34"': 'opacity=".8"',
};

/**
 * The pairs run one after another over the whole body, so no replacement may equal a later key.
 * Matching is exact, including the case of hex digits, and a key can be any text, such as an
 * opacity attribute.
 */
function inOtherColours(name: string, colours: Readonly<Record<string, string>>): Art {
  const drawing = finished(name);
  const body = Object.entries(colours).reduce(
    (drawn, [from, to]) => drawn.replaceAll(from, to),
    drawing.body,
  );
  return { ...drawing, body };
}

const rowSticker = (emoji: string) => () => framed(sticker(emoji), 36);

/** Decoration around plain pages: the town, objects in the air, and stickers of rows. */
export const scenery = {
  notes_gold: () => finished('notes'),
  notes_sky: () => inOtherColours('notes', { '#FFB81F': '#34AAFF' }),
  paper_plane: () => finished('paper-plane'),
  // Copies the recoloured drawing and adds how it fits its space.
  town_day: () => ({ ...inOtherColours('group-town', dayColours), fit: 'fill from below' as const }),
  'settings/sound': rowSticker('speaker-high-volume'),
  'settings/terms': rowSticker('scroll'),
  'settings/privacy': rowSticker('shield'),
  'settings/contact': rowSticker('love-letter'),
  'settings/data': rowSticker('card-index-dividers'),
  'settings/help': rowSticker('light-bulb'),
};
