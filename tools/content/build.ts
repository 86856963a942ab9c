/** Writes the data files of the game from the tables in this folder: `npm run content`. */
import { writeFileSync } from 'node:fs';
import { firstPlacements, groupRanges, placementSteps } from './packSteps.ts';
import { readLevels, readPalette, readWords, type Worth } from './sources.ts';

const prices: Record<Worth, Record<string, number>> = {
  common: { 1: 3, 3: 8, 10: 20 },
  fine: { 1: 4, 3: 10, 10: 26 },
  rare: { 1: 5, 3: 12, 10: 32 },
  precious: { 1: 6, 3: 16, 10: 40 },
};

function colorsFile() {
  const colors = readPalette().flatMap((pack) => pack.colors);
  return Object.fromEntries(
    colors.map(({ name, code, worth }) => [name, { code, price: prices[worth], name }]),
  );
}

function shopPacksFile() {
  const packs = readPalette().map((pack) => ({
    list: pack.list,
    id: pack.title.toLowerCase().replaceAll(' ', '_'),
    count: pack.drawings,
    unit: 'drawing',
    title: pack.title,
    price: pack.price,
    image: 'color_palette.png',
    packType: 'color',
    priceType: 'coins',
    colorCodes: pack.colors.map((color) => color.code),
  }));
  const listed = (name: string) => packs.filter(({ list }) => list === name).map(({ list, ...pack }) => pack);
  return { color_packs: { basic: listed('basic'), advanced: listed('advanced') } };
}

function progressionFile() {
  return readLevels().map(({ xp, coin, boosts, title, ...others }) => ({
    xp,
    reward: { coin, ...boosts, ...others, ...(title && { badge: `bdg${title}`, title }) },
  }));
}

const specialRewards: Record<string, { coin_reward: number; point_reward: number }> = {
  easy: { coin_reward: 4, point_reward: 10 },
  medium: { coin_reward: 6, point_reward: 15 },
  hard: { coin_reward: 8, point_reward: 20 },
};

function specialWordsFile() {
  const categories = new Map<string, Record<string, unknown>>();
  for (const { title, words } of readWords('special.txt')) {
    const [name = '', difficulty = ''] = title.split(' | ');
    const lists = categories.get(name) ?? {};
    categories.set(name, { ...lists, [difficulty]: { ...specialRewards[difficulty], words } });
  }
  return [...categories].map(([name, word_list], index) => ({ id: index + 1, name, word_list }));
}

function dailyThemesFile() {
  const themes = new Map<string, unknown[]>();
  for (const { title, words } of readWords('daily.txt')) {
    const [name = '', difficulty] = title.split(' | ');
    themes.set(name, [...(themes.get(name) ?? []), ...words.map((word) => ({ ...word, difficulty }))]);
  }
  return [...themes].map(([name, words]) => ({ name, words }));
}

/** Returns the value of every content file, by its path in assets/data. */
export function contentFiles(): Record<string, unknown> {
  return {
    'colors.json': colorsFile(),
    'shop_packs.json': shopPacksFile(),
    'daily_themes.json': dailyThemesFile(),
    'progression_config.json': progressionFile(),
    'ftue_pack_config.json': firstPlacements(),
    'group_pack_config.json': groupRanges(),
    'sources/pack_change_config.json': placementSteps(),
    'sources/special_category_words.json': specialWordsFile(),
    'sources/word_packs.json': { packs: readWords('packs.txt').map((pack) => pack.words) },
  };
}

/** Returns JSON with short records on one line each, so that a changed word is one changed line. */
export function contentText(value: unknown, indent = ''): string {
  const short = JSON.stringify(value);
  if (typeof value !== 'object' || value === null || short.length <= 160) return short;
  const inner = `${indent} `;
  const parts = Array.isArray(value)
    ? value.map((item) => contentText(item, inner))
    : Object.entries(value).map(([key, item]) => `${JSON.stringify(key)}: ${contentText(item, inner)}`);
  const [open, close] = Array.isArray(value) ? '[]' : '{}';
  return `${open}\n${inner}${parts.join(`,\n${inner}`)}\n${indent}${close}`;
}

if (process.argv[1]?.endsWith('build.ts')) {
  for (const [file, value] of Object.entries(contentFiles())) {
    writeFileSync(new URL(`../../assets/data/${file}`, import.meta.url), `${contentText(value)}\n`);
  }
}
