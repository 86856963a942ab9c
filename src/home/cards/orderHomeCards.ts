import type { PlayerCohort } from '../../records/PlayerCohort';
import type { HomeCard } from './HomeCard';

/** Each pile holds the cards of one kind, in order. A row names the piles from which the deck's cards are taken. */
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
type Pile = (typeof piles)[number];
export type HomeCardPiles = Readonly<Partial<Record<Pile, readonly HomeCard[]>>>;

/** Rows by the player's retention and activity. All others get `usualRow`. */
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
/** Where a card goes after the player has tapped it: to the end, in the order of this list, or away. */
const whenUsed = {
  randomMatch: 'last',
  discoverGroup: 'last',
  facebook: 'last',
  notifications: 'last',
  invite: 'last',
  group: 'gone',
} as const satisfies Partial<Record<Pile, 'last' | 'gone'>>;
/** Piles whose cards move after a tap. */
export type UsablePile = keyof typeof whenUsed;
const usablePiles = Object.keys(whenUsed) as UsablePile[];

type Words<Text extends string> = Text extends `${infer First} ${infer Rest}` ? First | Words<Rest> : Text;
/** Piles that are missing in a row, so that their cards would never show, and words that aren't piles. */
type Mistakes<Text extends string> = Exclude<Pile, Words<Text>> | Exclude<Words<Text>, Pile>;

/** Splits a row into its piles. The compiler refuses a row with mistakes, and names them. */
function row<Text extends string>(
  places: Text & ([Mistakes<Text>] extends [never] ? unknown : { readonly mistakes: Mistakes<Text> }),
): readonly Pile[] {
  return places.split(' ') as Pile[];
}

function rowOf({ retention, activity }: PlayerCohort): readonly Pile[] {
  const isSame = activity === 'medium' && retention !== 'current';
  return rows[`${retention} ${isSame ? 'high' : activity}`] ?? usualRow;
}

/** Returns the cards in the order for this player. Places whose pile is empty are skipped. */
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
