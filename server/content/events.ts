import authored from '../../assets/data/events.json' with { type: 'json' };
import shop from '../../assets/data/shop_packs.json' with { type: 'json' };
import { Timestamp } from '../../src/backend/Timestamp';
import type { DrawingLibrary } from '../../src/data/drawings/DrawingLibrary';
import type { EventDrawing } from '../../src/records/DrawingData';
import { type EventType, eventTypes } from '../../src/records/enumerations';
import type { EventRecord } from '../../src/records/events/EventRecord';
import { emptyReward } from '../../src/records/RewardContents';
import { decodeStoredEnum } from '../../src/records/storedEnum';
import { newWord } from '../../src/records/Word';
import { week } from '../../src/state/durations';
import { levelTimes } from './levelTimes';

/**
 * Factor that slows the drawings down: events replay at double speed, and players who guess against the clock should
 * see the drawing grow.
 */
const slower = 3;
const colorDrawings = 5;

const milestones = [
  { tokens: 8, reward: { ...emptyReward, coin: 15 } },
  { tokens: 16, reward: { ...emptyReward, coin: 25, hint: 1 } },
  { tokens: 24, reward: { ...emptyReward, coin: 35, bomb: 1 } },
  { tokens: 32, reward: { ...emptyReward, coin: 50, bullseye: 1 } },
];

const tutorialPictures: Readonly<Record<EventType, string>> = {
  guessWord: 'guess_rush/guess_rush_ftue_img1',
  guessIdioms: 'riddle_me/riddle_me_ftue_img1',
  unknown: '',
};

export interface PublishedEvent {
  readonly event: EventRecord;
  readonly drawings: readonly EventDrawing[];
}

/** Returns the number of the week since 1970. Event weeks start on Thursday, like the first of these. */
export const eventWeekOf = (time: Timestamp): number => Math.floor(time.toMillis() / week);

export const eventIdOf = (weekNumber: number): string =>
  `week_${new Date(weekNumber * week).toISOString().slice(0, 10).replaceAll('-', '')}`;

/** Races against the clock and riddles alternate. */
const orderOfEvents = ['guess_word', 'guess_idioms'].map((type) =>
  authored.filter((event) => event.type === type),
);

export function eventOfWeek(weekNumber: number, library: DrawingLibrary): PublishedEvent {
  const ofKind = orderOfEvents[weekNumber % 2]!;
  const {
    type: storedType,
    theme,
    title,
    colors,
    levels,
  } = ofKind[Math.floor(weekNumber / 2) % ofKind.length]!;
  const type = decodeStoredEnum<EventType>(eventTypes, storedType);
  const id = eventIdOf(weekNumber);
  const start = Timestamp.fromMillis(weekNumber * week);
  const drawings = levels.map(({ word }, level) => levelDrawing(word, `level_${level + 1}`, start, library));
  const event: EventRecord = {
    version: 1,
    start,
    end: Timestamp.fromMillis((weekNumber + 1) * week),
    id,
    status: 'active',
    title,
    type,
    assets: {
      titleImg: `events/${theme}_title`,
      collectibleImg: 'guess_rush/guess_rush_token',
      ftueImg1: tutorialPictures[type],
      ftueImg2: 'guess_rush/guess_rush_ftue_img2',
      thumbImg: type === 'guessWord' ? 'guessrush_home_ban' : 'riddle_home_ban',
      bgImg: `events/${theme}_bg`,
    },
    data: {
      collectible: { id: 'token', name: 'Token' },
      levels: levels.map(({ word, riddle }: { word: string; riddle?: string }, level) => {
        const { id: drawingId, commands, meta } = drawings[level]!;
        const place = level / (levels.length - 1);
        const times = levelTimes({ word, riddle, commands, drawingTime: meta.drawingTime ?? 0, place });
        return { ...times, drawingId, idiom: riddle };
      }),
      milestones,
      levelCount: levels.length,
      reward: { ...emptyReward, colorPack: colorsOf(colors) },
    },
  };
  return { event, drawings };
}

function levelDrawing(word: string, id: string, createdAt: Timestamp, library: DrawingLibrary): EventDrawing {
  const drawing = library.drawing(word);
  if (!drawing) throw new Error(`There is no drawing of ${word}`);
  const { canvasSize, commands, drawingTime } = drawing;
  return {
    id,
    version: 1,
    playerId: '',
    commands: commands.map((command) => ({ ...command, timeDelta: slower * command.timeDelta })),
    meta: {
      canvasSize,
      word: { ...newWord(), word },
      createdAt,
      endedAt: createdAt,
      drawingTime: slower * drawingTime,
    },
  };
}

/** Returns the colours of a shop pack for a few drawings. */
function colorsOf(packId: string) {
  const packs = Object.values(shop.color_packs).flat();
  const pack = packs.find(({ id }) => id === packId);
  if (!pack) throw new Error(`There is no pack ${packId}`);
  return { drawings: colorDrawings, packName: pack.title, colors: pack.colorCodes };
}
