import type { BadgeId } from '../../../src/ui/pictures/pictureSets.ts';
import { type Art, art, finished, lit, plain, put } from '../kit/kit.ts';
import type { Recipes } from './recipe.ts';

const hexagon =
  'M36 7Q39.5 7 42.5 8.8L58 17.8Q64 21.3 64 28V44Q64 50.7 58 54.2L42.5 63.2Q36 67 29.5 63.2L14 54.2Q8 50.7 8 44V28Q8 21.3 14 17.8L29.5 8.8Q32.5 7 36 7Z';

/** The hexagon plate of all badges, with one symbol that still reads in a small list. */
export function badge(
  light: string,
  face: string,
  edge: string,
  shade: string,
  symbol: Art,
  { size = 38, dy = 0 } = {},
): Art {
  const symbolAt = (y: number) => put(symbol, 36, y, size);
  return art(
    72,
    74,
    `<g stroke-linejoin="round"><path d="${hexagon}" fill="#15123A" stroke="#15123A" stroke-width="9" opacity=".32" transform="translate(0 4)"/><path d="${hexagon}" fill="#fff" stroke="#fff" stroke-width="9"/><path d="${hexagon}" fill="${edge}" transform="translate(0 1.5)"/><path d="${hexagon}" fill="${lit(light, face)}" transform="translate(0 -1.5)"/><path d="${hexagon}" fill="none" stroke="#fff" stroke-opacity=".45" stroke-width="3.4" transform="translate(36 34.5) scale(.84) translate(-36 -36)"/></g>` +
      `<ellipse cx="36" cy="${51 + dy}" rx="${size * 0.34}" ry="3.4" fill="${shade}" opacity=".5"/>${symbolAt(34.5 + dy)}`,
  );
}

const of =
  (light: string, face: string, edge: string, shade: string, symbol: string, size = 38) =>
  () =>
    badge(light, face, edge, shade, plain(symbol), { size });

export const badges: Recipes<`badges/${BadgeId}`> = {
  'badges/bdgNewbie': of('#9BEB7B', '#3FB531', '#27801C', '#1C5C14', 'hatching-chick', 40),
  'badges/bdgDoodler': of('#8FE3FF', '#2E9BEA', '#1B6BB0', '#124C80', 'crayon'),
  'badges/bdgScribbler': of('#FFC0DE', '#F2559F', '#B32468', '#7C1345', 'memo'),
  'badges/bdgSketcher': of('#FFE58A', '#F5A81C', '#B46B08', '#7C4703', 'pencil'),
  'badges/bdgPainter': of('#9DF0DC', '#1DB39A', '#0F7A69', '#085247', 'paintbrush'),
  'badges/bdgDesigner': () => finished('badge-designer'),
  'badges/bdgIllustrator': of('#FFB59A', '#F0603A', '#AD3815', '#762107', 'fountain-pen'),
  'badges/bdgCartoonist': of('#C9F58A', '#7FBF1F', '#54850D', '#385C05', 'grinning-squinting-face'),
  'badges/bdgColorist': of('#FFB8F4', '#D93BD0', '#93188C', '#62105D', 'artist-palette'),
  'badges/bdgSculptor': of('#FFD7A8', '#E08A3C', '#9C5516', '#6B370A', 'moai'),
  'badges/bdgMuralist': of('#A9C4FF', '#4A6CF0', '#2B44B3', '#1A2C80', 'framed-picture'),
  'badges/bdgInventor': of('#8BF0FF', '#12A9C4', '#08768A', '#044F5E', 'light-bulb'),
  'badges/bdgVirtuoso': of('#FF9BA8', '#DB2E4B', '#961229', '#630819', 'magic-wand'),
  'badges/bdgVisionary': of('#E4B3FF', '#A035E0', '#6C159E', '#480A6E', 'crystal-ball'),
  'badges/bdgMaestro': of('#8C90C9', '#40447F', '#262954', '#15173A', 'top-hat'),
  'badges/bdgLegend': of('#FFF3B0', '#FFC72E', '#C07C05', '#855402', 'crown'),
};
