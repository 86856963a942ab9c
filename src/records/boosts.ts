/** Describes a boost, except its effect on the board, its move in the log and its pictures. */
interface BoostKind {
  readonly name: string;
  readonly plural: string;
  /** Description in the shop. */
  readonly effect: string;
  /** Price in coins of one that the player doesn't own yet. */
  readonly price: number;
  /** Number that a new player gets. */
  readonly atFirst: number;
  readonly showsLetter: boolean;
  /** Sound of its button; "" if the board plays a sound instead. */
  readonly sound: string;
  /** Colours of its button from top to bottom. `tag` is the background of the count. */
  readonly colors: Readonly<Record<'top' | 'middle' | 'bottom' | 'edge' | 'tag', string>>;
  /** Names for analytics: of the number owned, and of a new player's step that uses the boost first. */
  readonly tracking: { readonly owned: string; readonly firstUse: string };
}

/** All boosts by their stored names, in the order in which the board shows them. */
export const boosts = {
  hint: {
    name: 'Hint',
    plural: 'hints',
    effect: 'Puts one correct letter in place.',
    price: 40,
    atFirst: 3,
    showsLetter: true,
    sound: 'audio/boost_hint.mp3',
    colors: { top: '#ffc334', middle: '#fca042', bottom: '#fa7f4f', edge: '#c4470d', tag: '#c4470d' },
    tracking: { owned: 'hints', firstUse: 'guess_hint' },
  },
  bullseye: {
    name: 'Bullseye',
    plural: 'bullseyes',
    effect: 'Reveals the letter in a spot you pick.',
    price: 60,
    atFirst: 2,
    showsLetter: true,
    sound: 'audio/boost_hint.mp3',
    colors: { top: '#70d76e', middle: '#47be57', bottom: '#1ca340', edge: '#0a7d18', tag: '#0a7d18' },
    tracking: { owned: 'bullseye', firstUse: 'guess_bulls_eye' },
  },
  bomb: {
    name: 'Bomb',
    plural: 'bombs',
    effect: 'Removes letters the word doesn’t use.',
    price: 30,
    atFirst: 4,
    showsLetter: false,
    sound: '',
    colors: { top: '#9b4ec1', middle: '#812da8', bottom: '#690f92', edge: '#50076e', tag: '#6a1092' },
    tracking: { owned: 'bombs', firstUse: 'guess_bomb' },
  },
} as const satisfies Readonly<Record<string, BoostKind>>;

export type Boost = keyof typeof boosts;

export const boostNames = Object.keys(boosts) as readonly Boost[];

/** Returns all boosts, starting with the given ones, since screens show them in different orders. */
export const boostsFrom = (...first: readonly Boost[]): readonly Boost[] => [
  ...new Set([...first, ...boostNames]),
];
