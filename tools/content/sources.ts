import { readFileSync } from 'node:fs';
import { type Boost, boostNames, boosts } from '../../src/records/boosts.ts';

/** People edit the text tables beside this file; everything in assets/data is generated from them. */

export interface PaletteColor {
  name: string;
  code: number;
  worth: Worth;
}

export type Worth = 'common' | 'fine' | 'rare' | 'precious';

export interface PalettePack {
  list: 'basic' | 'advanced';
  title: string;
  drawings: number;
  price: number;
  colors: PaletteColor[];
}

export interface SourceWord {
  word: string;
  colors: number[];
}

export interface WordGroup {
  title: string;
  words: SourceWord[];
}

function tableLines(file: string): string[] {
  const text = readFileSync(new URL(file, import.meta.url), 'utf8');
  return text
    .split('\n')
    .map((line) => line.trim())
    .filter((line) => line !== '' && !line.startsWith('# '));
}

export function readPalette(): PalettePack[] {
  const packs: PalettePack[] = [];
  let worth: Worth = 'common';
  for (const line of tableLines('palette.txt')) {
    const head = /^\[(basic|advanced)\] (.+?) \| (\d+) \| (\d+) \| (common|fine|rare|precious)$/.exec(line);
    const color = /^(\w+) +#([0-9A-F]{6})$/.exec(line);
    if (head) {
      worth = head[5] as Worth;
      const list = head[1] as PalettePack['list'];
      packs.push({ list, title: head[2]!, drawings: Number(head[3]), price: Number(head[4]), colors: [] });
    } else if (color) {
      packs.at(-1)?.colors.push({ name: color[1]!, code: Number.parseInt(`FF${color[2]}`, 16), worth });
    } else {
      throw new Error(`palette.txt: cannot read "${line}"`);
    }
  }
  return packs;
}

/** Reads a text table: a line "== title" starts a group, followed by lines such as "WORD color color". */
export function readWords(file: string): WordGroup[] {
  const codes = new Map(
    readPalette().flatMap((pack) => pack.colors.map((color) => [color.name.toLowerCase(), color.code])),
  );
  const groups: WordGroup[] = [];
  for (const line of tableLines(file)) {
    if (line.startsWith('== ')) {
      groups.push({ title: line.slice(3), words: [] });
      continue;
    }
    const [word, ...names] = line.split(/ +/);
    const colors = names.map((name) => {
      const code = codes.get(name);
      if (code === undefined) throw new Error(`${file}: ${word} asks for the unknown color "${name}"`);
      return code;
    });
    groups.at(-1)?.words.push({ word: word!, colors });
  }
  return groups;
}

export interface SourceLevel {
  xp: number;
  coin: number;
  boosts: Partial<Record<Boost, number>>;
  colorPack?: { drawings: number; packName: string; colors: number[] };
  title?: string;
}

export function readLevels(): SourceLevel[] {
  const packs = new Map(readPalette().map((pack) => [pack.title, pack]));
  const [head = '', ...lines] = tableLines('levels.txt');
  const columns = head.split(/ {2,}/).slice(3, -1).map(boostOfColumn);
  const row = new RegExp(`^((?:\\d+ *){${3 + columns.length}})(.*)$`);
  return lines.map((line, index) => {
    const [, numbers, rest] = row.exec(line) ?? [];
    const [level, xp, coin, ...counts] = (numbers ?? '').trim().split(/ +/).map(Number);
    const [, packName, drawings, , title] =
      /^(?:(\w[\w ]*) x(\d+))?(, )?(?:"(\w+)")?$/.exec(rest ?? '?') ?? [];
    const pack = packs.get(packName ?? '');
    if (level !== index + 1 || (rest && !pack && !title))
      throw new Error(`levels.txt: cannot read "${line}"`);
    return {
      xp: xp!,
      coin: coin!,
      boosts: Object.fromEntries(columns.map((boost, at) => [boost, counts[at]])),
      ...(pack && {
        colorPack: {
          drawings: Number(drawings),
          packName: pack.title,
          colors: pack.colors.map((c) => c.code),
        },
      }),
      ...(title && { title }),
    };
  });
}

function boostOfColumn(column: string): Boost {
  const boost = boostNames.find((name) => boosts[name].plural === column);
  if (!boost) throw new Error(`levels.txt: there is no boost for "${column}"`);
  return boost;
}
