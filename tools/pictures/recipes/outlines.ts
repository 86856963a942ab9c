/*
 * Turns coloured emoji into black-and-white-like tracing pages. A text list names a word and an
 * icon on each line, and the icon's SVG body is rewritten by regular expressions. Paints and blur
 * filters are read from the body before its definitions are cut away, and what remains is reduced
 * to distinct, pale, filled shapes. The list and the icons are read at once, whereas the rewriting
 * waits until a page is drawn.
 */
import { readFileSync } from 'node:fs';
import type { ReferencePicture } from '../../../src/ui/pictures/pictureNames.ts';
import { art } from '../kit/kit.ts';
import type { Recipe } from './recipe.ts';

const read = (path: string) => readFileSync(new URL(`../../../${path}`, import.meta.url), 'utf8');
const shape = /<(path|circle|ellipse|rect)\b([^>]*)\/>/g;
const reference = (attributes: string, name: string) =>
  new RegExp(`\\b${name}="(?:url\\(#([^)]*)\\)|([^"]*))"`).exec(attributes);

/** A breath of the colour; unknown ones are white. */
function pale(color = ''): string {
  // Expects six hex digits; a short form such as #fff doesn't match and gives white too. Each
  // channel keeps 32% of its distance from 255, so #FF8000 becomes rgb(255 214 173).
  const parts = /^#([\da-f]{2})([\da-f]{2})([\da-f]{2})$/i.exec(color)?.slice(1) ?? ['ff', 'ff', 'ff'];
  return `rgb(${parts.map((part) => Math.round(255 - 0.32 * (255 - Number.parseInt(part, 16)))).join(' ')})`;
}

/** The shapes of a coloured picture as a page to trace: dark outlines, pale paint, neither light nor shadow. */
function outlinesOf(body: string): string {
  // Stands in for each gradient with the first stop colour after its id, because a page has flat
  // paint.
  const paints = new Map(
    [...body.matchAll(/<(?:linear|radial)Gradient id="([^"]*)"[\s\S]*?stop-color="([^"]*)"/g)].map(
      ([, id, color]) => [id, color],
    ),
  );
  // Inner shadows belong to a shape; what is only blurred is a gleam on it.
  const gleams = new Set(
    [...body.matchAll(/<filter id="([^"]*)"[^>]*>([\s\S]*?)<\/filter>/g)]
      .filter(([, , effects]) => !effects?.includes('feComposite'))
      .map(([, id]) => id),
  );
  // The first group of the match is the id inside `url(#…)`. Without a filter it is undefined,
  // which is not in the set.
  const isGleam = (attributes: string) => gleams.has(reference(attributes, 'filter')?.[1]);
  const shapes = body
    .replace(/<(defs|mask|clipPath)\b[\s\S]*?<\/\1>/g, '')
    .replace(/<g([^>]*)>((?:(?!<g)[\s\S])*?)<\/g>/g, (_, attributes, content) =>
      isGleam(attributes) ? '' : content,
    );
  // Icons may paint one form several times for shading. Attributes other than paint, such as a
  // transform, stay in the key, so a moved copy counts as a new form.
  const seen = new Set<string>();
  return [...shapes.matchAll(shape)]
    .map(([, tag, attributes = '']) => {
      const [, gradient, plain] = reference(attributes, 'fill') ?? [];
      const form = attributes.replace(/\s(?:fill|stroke|filter|clip|opacity)[a-z-]*="[^"]*"/g, '');
      if (isGleam(attributes) || /opacity=/.test(attributes) || seen.has(form)) return '';
      // A form is remembered only after this test, so an unfilled copy doesn't suppress a filled
      // one that follows.
      if (gradient === undefined && (plain === undefined || plain === 'none')) return '';
      seen.add(form);
      return `<${tag}${form} fill="${pale(gradient === undefined ? plain : paints.get(gradient))}"/>`;
    })
    .join('');
}

/** Pages for words that the drawing library cannot draw. */
export function outlines(): [ReferencePicture, Recipe][] {
  const { icons } = JSON.parse(read('node_modules/@iconify-json/fluent-emoji/icons.json')) as {
    icons: Record<string, { readonly body: string }>;
  };
  return read('assets/drawings/outlines.txt')
    .split('\n')
    .filter((line) => line && !line.startsWith('#'))
    .map((line) => {
      const [word = '', name = ''] = line.split(' ');
      const body = icons[name]?.body;
      // Fails while the list is being built, before any page is drawn.
      if (!body) throw new Error(`There is no picture ${name}`);
      // A body of 32 units becomes 288 at this scale, which leaves a margin of 16 on each side of
      // the 320 page.
      const page = () =>
        art(
          320,
          320,
          `<g transform="translate(16 16) scale(9)" stroke="#2B2B45" stroke-width=".95" stroke-linecap="round" stroke-linejoin="round">${outlinesOf(body)}</g>`,
        );
      return [`inspiration/words/${word.toLowerCase()}`, page];
    });
}
