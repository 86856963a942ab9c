/** Checks the content files, so that no screen gets a word, color or level that it cannot use. */
import { readFileSync } from 'node:fs';
import { containsProfanity } from '../../src/services/profanity.ts';
import { badgeIds } from '../../src/ui/pictures/pictureSets.ts';
import { contentFiles, contentText } from './build.ts';
import { readLevels, readPalette, readWords } from './sources.ts';

const shipped = (file: string) =>
  readFileSync(new URL(`../../assets/data/${file}`, import.meta.url), 'utf8').trim();

function repeated<T>(list: readonly T[]): T[] {
  return list.filter((item, index) => list.indexOf(item) !== index);
}

/** Returns one sentence for each fault. */
export function contentFaults(): string[] {
  const faults: string[] = [];
  const must = (holds: boolean, fault: string) => {
    if (!holds) faults.push(fault);
  };

  for (const [file, value] of Object.entries(contentFiles())) {
    must(shipped(file) === contentText(value), `${file} is out of date: run "npm run content"`);
  }
  checkPalette(must);
  checkWords(must);
  checkPackSteps(must);
  checkLevels(must);
  checkNames(must);
  return faults;
}

type Must = (holds: boolean, fault: string) => void;

function checkPalette(must: Must) {
  const [free, ...sold] = readPalette();
  const colors = [...free!.colors, ...sold.flatMap((pack) => pack.colors)];
  must(colors.length >= 60, 'There are fewer than 60 colors');
  must(repeated(colors.map((color) => color.code)).length === 0, 'Two colors have one code');
  must(repeated(colors.map((color) => color.name)).length === 0, 'Two colors have one name');
  must(free!.drawings === 0 && free!.colors.length === 10, 'A new player gets ten colors without limit');
  for (const pack of sold) {
    must(pack.drawings > 0 && pack.price > 0, `${pack.title} gives or costs nothing`);
    must(pack.colors.length === 5, `${pack.title} does not fill its row in the shop`);
  }
}

function checkWords(must: Must) {
  const free = new Set(readPalette()[0]!.colors.map((color) => color.code));
  const packs = readWords('packs.txt');
  const special = readWords('special.txt');
  const daily = readWords('daily.txt');
  const words = [...packs, ...special, ...daily].flatMap((group) => group.words);
  const texts = new Set(words.map(({ word }) => word));

  must(packs.length >= 40, 'There are fewer than 40 packs');
  for (const { title, words } of packs) {
    must(words.length >= 25 && words.length <= 30, `Pack ${title} has ${words.length} words`);
  }
  for (const [groups, least] of [
    [special, 8],
    [daily, 3],
  ] as const) {
    const difficulties = groups.map(({ title }) => title.split(' | ')[1]);
    must(
      difficulties.join() === 'easy,medium,hard,'.repeat(groups.length / 3).slice(0, -1),
      'A group is missing',
    );
    for (const { title, words } of groups) must(words.length >= least, `${title} has too few words`);
  }
  must(special.length >= 12 * 3, 'There are fewer than 12 special categories');

  for (const word of repeated(words.map(({ word }) => word))) must(false, `${word} stands twice`);
  for (const { word, colors } of words) {
    must(/^[A-Z]{3,12}$/.test(word), `${word} does not fit the letter board`);
    must(!texts.has(`${word}S`), `${word} stands beside its plural`);
    must(!containsProfanity(word), `${word} is refused by our own filter`);
    must(
      new Set(colors).size === colors.length && colors.length >= 2 && colors.length <= 5,
      `${word}: colors`,
    );
    must(
      colors.some((color) => !free.has(color)),
      `${word} recommends no color that a player could buy`,
    );
  }
}

function checkPackSteps(must: Must) {
  const packCount = readWords('packs.txt').length;
  const files = contentFiles();
  const placements = files['ftue_pack_config.json'] as Record<string, Record<string, number[]>>;
  must(Object.keys(placements).length === 66, 'A choice of ten drawings has no placement');
  for (const [key, { easy = [], medium = [], hard = [] }] of Object.entries(placements)) {
    must(`${easy.length}${medium.length}${hard.length}` === '233', `${key}: lists of two, three and three`);
    const [a, b, c, d] = [easy.at(-1)!, medium[0]!, medium.at(-1)!, hard[0]!];
    must(a + 1 < b && c + 1 < d && hard.at(-1)! <= packCount, `${key}: difficulties too close or too far`);
  }
  const ranges = (files['group_pack_config.json'] as Record<string, number[]>[]).flatMap(Object.values);
  must(
    ranges.every(([first, last]) => first >= 1 && first < last && last <= packCount),
    'A group level asks for packs that do not exist',
  );
}

function checkLevels(must: Must) {
  const levels = readLevels();
  must(levels.length >= 60, 'There are fewer than 60 levels');
  must(levels[1]!.xp > 10, 'The first experience would fill the first level at once');
  must(levels[17]!.title === 'Designer', 'Level 18 makes a Designer, who may open public groups');
  for (const [index, { xp, coin, boosts, title }] of levels.entries()) {
    must(index === 0 || xp > levels[index - 1]!.xp, `Level ${index + 1} is quicker than the one before`);
    const helps = Object.values(boosts).some((count) => count > 0);
    must(coin > 0 && coin <= 100 && helps, `Level ${index + 1} rewards badly`);
    must(!title || badgeIds.some((id) => id === `bdg${title}`), `${title} has no badge`);
  }
}

function checkNames(must: Must) {
  const profane = JSON.parse(shipped('profane_words.json')) as string[];
  must(
    profane.length === 379 && repeated(profane).length === 0,
    'The profanity list lacks or repeats entries',
  );
  must(profane.filter((entry) => entry.includes(' ')).length === 123, 'The profanity list has 123 phrases');
  must(
    profane.every((entry) => entry === entry.toLowerCase()),
    'The profanity list is in lower case',
  );
}
