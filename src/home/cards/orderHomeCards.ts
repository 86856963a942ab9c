import type { PlayerCohort } from '../../records/PlayerCohort';
import type { HomeCard } from './HomeCard';

/** Cards wait in piles, each in its own order; a player's row of places takes from them. */
export const piles = [
  'randomMatch',
  'discoverGroup',
  'newEvent',
  'startedEvent',
  'turn',
  'groupTurn',
  'opponent',
  'group',
  'chat',
  'facebook',
  'notifications',
  'invite',
] as const;
export type Pile = (typeof piles)[number];
export type HomeCardPiles = Readonly<Partial<Record<Pile, readonly HomeCard[]>>>;

/** By "retention activity"; the usual row holds for all others. */
const rows: Readonly<Record<string, readonly Pile[]>> = {
  'newPlayer low': row(
    'randomMatch discoverGroup newEvent opponent startedEvent facebook turn groupTurn group opponent notifications invite turn chat',
  ),
  'newPlayer high': row(
    'newEvent turn groupTurn randomMatch discoverGroup opponent startedEvent facebook group opponent notifications opponent invite turn chat',
  ),
  'returning low': row(
    'newEvent randomMatch discoverGroup opponent turn groupTurn group opponent notifications startedEvent facebook invite turn chat',
  ),
  'returning high': row(
    'newEvent turn groupTurn randomMatch discoverGroup opponent turn notifications group opponent startedEvent facebook invite chat',
  ),
  'current low': row(
    'newEvent randomMatch discoverGroup startedEvent opponent facebook group opponent turn groupTurn notifications invite turn chat',
  ),
  'current medium': row(
    'newEvent turn groupTurn startedEvent facebook opponent turn group opponent randomMatch discoverGroup turn notifications invite chat',
  ),
};
const usualRow = row(
  'newEvent turn groupTurn startedEvent opponent turn facebook turn randomMatch discoverGroup turn group opponent notifications invite chat',
);
/** What becomes of a card that the player has followed. Those that come last keep the order given here. */
const whenUsed = {
  randomMatch: 'last',
  discoverGroup: 'last',
  facebook: 'last',
  notifications: 'last',
  invite: 'last',
  group: 'gone',
} as const satisfies Partial<Record<Pile, 'last' | 'gone'>>;
/** Cards that make room for others once they were followed. */
export type UsablePile = keyof typeof whenUsed;
const usablePiles = Object.keys(whenUsed) as UsablePile[];

type Words<Text extends string> = Text extends `${infer First} ${infer Rest}` ? First | Words<Rest> : Text;
/** Piles that a row leaves out, whose cards would never show, and words that are no piles. */
type Mistakes<Text extends string> = Exclude<Pile, Words<Text>> | Exclude<Words<Text>, Pile>;

/** A missing second argument means that the row has mistakes; its type names them. */
function row<Text extends string>(
  places: Text,
  ..._mistakes: [Mistakes<Text>] extends [never] ? [] : [mistakes: Mistakes<Text>]
): readonly Pile[] {
  return places.split(' ') as Pile[];
}

function rowOf({ retention, activity }: PlayerCohort): readonly Pile[] {
  const isSame = activity === 'medium' && retention !== 'current';
  return rows[`${retention} ${isSame ? 'high' : activity}`] ?? usualRow;
}

/** The cards in the order that suits a player. A place whose pile is empty is left out. */
export function orderHomeCards(
  cards: HomeCardPiles,
  cohort: PlayerCohort,
  used: ReadonlySet<UsablePile> = new Set(),
): readonly HomeCard[] {
  const taken = new Map<Pile, number>();
  const take = (pile: Pile): readonly HomeCard[] => {
    const place = taken.get(pile) ?? 0;
    taken.set(pile, place + 1);
    return cards[pile]?.slice(place, place + 1) ?? [];
  };
  const isUsed = (pile: Pile) => (used as ReadonlySet<Pile>).has(pile);
  return [
    ...rowOf(cohort)
      .filter((pile) => !isUsed(pile))
      .flatMap(take),
    ...usablePiles.filter((pile) => isUsed(pile) && whenUsed[pile] === 'last').flatMap(take),
  ];
}
