/**
 * Which packs a player draws from, decided by what the player chose in ten drawings.
 * Packs get harder with their number; easy, medium and hard keep a free pack between them.
 */

interface Choices {
  easy: number;
  medium: number;
  hard: number;
}

const allChoices: Choices[] = Array.from({ length: 11 }, (_, easy) =>
  Array.from({ length: 11 - easy }, (_, medium) => ({ easy, medium, hard: 10 - easy - medium })),
).flat();

function byChoices<T>(decide: (choices: Choices) => T): Record<string, T> {
  return Object.fromEntries(
    allChoices.map((choices) => [`E${choices.easy}-M${choices.medium}-H${choices.hard}`, decide(choices)]),
  );
}

const packsFrom = (first: number, count: number) => Array.from({ length: count }, (_, i) => first + i);

/** The first placement: who went for hard words starts further on. */
export const firstPlacements = () =>
  byChoices(({ medium, hard }) => {
    const courage = (medium + 2 * hard) / 20;
    return {
      easy: packsFrom(2 + Math.round(3 * courage), 2),
      medium: packsFrom(6 + Math.round(4 * courage), 3),
      hard: packsFrom(11 + Math.round(6 * courage), 3),
    };
  });

/**
 * The step after every ten drawings. What a player often picks moves on. What a player never picks comes
 * closer: hard words get easier for the careful, easy words get harder for the bold.
 */
export const placementSteps = () =>
  byChoices(({ easy, medium, hard }) => ({
    // Whoever never draws a hard word wants easy ones: these stay as easy as they are.
    easy_pack_change: hard > 0 && (easy >= 5 || easy === 0) ? 1 : 0,
    medium_pack_change: medium >= 5 || (medium === 0 && hard >= 5) ? 1 : medium === 0 ? -1 : 0,
    hard_pack_change: hard >= 4 ? 1 : hard === 0 ? -1 : 0,
  }));

/** First and last pack of each difficulty for groups of level 1, 2, 3 ... */
export const groupRanges = () =>
  Array.from({ length: 50 }, (_, index) => {
    const start = Math.floor(index / 2);
    return {
      easy: [start + 1, start + 4],
      medium: [start + 5, start + 9],
      hard: [start + 10, start + 14],
    };
  });
