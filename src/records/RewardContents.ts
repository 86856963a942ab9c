import type { StoredMap } from '../backend/Documents';
import { type Fields, optional, readInteger, readIntegers, readMap, readText } from './fields';

/** Colours that are granted together. */
export interface RewardColorPack {
  /** For each of its colours. */
  readonly drawings: number;
  readonly packName: string;
  /** 32-bit ARGB. */
  readonly colors: readonly number[];
}

export interface RewardContents {
  readonly coin: number;
  readonly bomb: number;
  readonly hint: number;
  readonly bullseye: number;
  readonly colorPack?: RewardColorPack;
  readonly badge?: string;
  readonly title?: string;
}

export const emptyReward: RewardContents = { coin: 0, bomb: 0, hint: 0, bullseye: 0 };

function readRewardColorPack(fields: Fields, key: string): RewardColorPack {
  const pack = readMap(fields, key);
  return {
    drawings: readInteger(pack, 'drawings'),
    packName: readText(pack, 'packName'),
    colors: readIntegers(pack, 'colors'),
  };
}

export function readRewardContents(fields: Fields): RewardContents {
  return {
    coin: readInteger(fields, 'coin'),
    bomb: readInteger(fields, 'bomb'),
    hint: readInteger(fields, 'hint'),
    bullseye: readInteger(fields, 'bullseye'),
    colorPack: optional(fields, 'colorPack', readRewardColorPack, undefined),
    badge: optional(fields, 'badge', readText, undefined),
    title: optional(fields, 'title', readText, undefined),
  };
}

export function rewardContentsToJson({ colorPack, badge, title, ...counts }: RewardContents): StoredMap {
  const { coin, bomb, hint, bullseye } = counts;
  return {
    coin,
    bomb,
    hint,
    bullseye,
    colorPack: colorPack ? { ...colorPack, colors: [...colorPack.colors] } : null,
    badge: badge ?? null,
    title: title ?? null,
  };
}
