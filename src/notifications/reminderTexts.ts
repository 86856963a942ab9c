import { phoneMillis } from '../backend/clock';

/** Text of a reminder. `_playerName` is replaced by the name of an opponent or group. */
export interface ReminderMessage {
  readonly title: string;
  readonly body: string;
}

const raceTexts: readonly ReminderMessage[] = [
  { title: 'Weekly Race is heating up🔥', body: 'Play with _playerName and feel the heat now!' },
  { title: 'Weekly Race is accelerating🚨', body: 'Join the rush with _playerName. Play now' },
];
const playerTexts: readonly ReminderMessage[] = [
  { title: '_playerName is looking for you!', body: 'Tap to play and join the fun now⌛' },
  { title: '_playerName awaits your move!', body: 'Tap to play now⌛' },
];
export const generalTexts: readonly ReminderMessage[] = [
  { title: 'The world is but a canvas to your imagination', body: 'Tap to start drawing now🎨' },
  { title: 'Every child is an artist✏️', body: 'Unleash the child inside you with Scrawlix Me now👉' },
  {
    title: '⚔The pen is mightier than the sword ⚔',
    body: 'But a brush is the mightiest! Come play Scrawlix Me now👉',
  },
  { title: 'The Earth without art is just "eh"🌍', body: 'So is Scrawlix Me without you! Tap to play👉' },
  {
    title: 'If life is a movie, live yours in colour!🌈',
    body: 'Come play Scrawlix Me & try new colours now🎭',
  },
  {
    title: "Don't second guess your heart🥰",
    body: 'But you can guess drawings! Come play Scrawlix Me👉',
  },
];

export interface ReminderFacts {
  /** Opponent who is waiting for the player's move, if there is one. */
  readonly opponentName?: string;
  /** Names of groups with a race. */
  readonly groupNames: readonly string[];
  /** Index of the general text that was used last. */
  readonly lastIndex?: number;
}

export interface ReminderPlan {
  /** Reminders after one day, three days, one week and two weeks. */
  readonly messages: readonly ReminderMessage[];
  readonly lastIndex: number;
}

/** Returns the next reminders: first about a waiting opponent, then about groups, and general texts for the rest. */
export function planReminders({ opponentName, groupNames, lastIndex = -1 }: ReminderFacts): ReminderPlan {
  const count = generalTexts.length;
  const start = (((lastIndex + 1) % count) + count) % count;
  let used = 0;
  const general = () => generalTexts[(start + used++) % count]!;
  const race = (place: number) => named(raceTexts[place], groupNames[place]);
  const player = (place: number) => named(playerTexts[place], opponentName);
  const second = race(0);
  const messages = [
    player(0) ?? general(),
    second ?? player(1) ?? general(),
    (second && player(1)) ?? general(),
    race(1) ?? general(),
  ];
  return { messages, lastIndex: used === 0 ? start : ((start + used - 1) % count) + 1 };
}

function named(message: ReminderMessage | undefined, name: string | undefined): ReminderMessage | undefined {
  if (!message || name === undefined) return undefined;
  const fill = (text: string) => text.replaceAll('_playerName', () => name);
  return { title: fill(message.title), body: fill(message.body) };
}

/** Returns the time after this number of hours, or the next afternoon if that is at night. */
export function reminderTime(hours: number, now = new Date(phoneMillis())): Date {
  const time = new Date(now);
  time.setHours(time.getHours() + hours);
  if (time.getHours() < 22 && time.getHours() >= 6) return time;
  time.setHours(time.getHours() + 5);
  time.setHours(14, 0, 0, 0);
  return time;
}
