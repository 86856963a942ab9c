/**
 * Decides from which word packs a player's words come, by the difficulties chosen in the last ten drawings. Packs get
 * harder with their number; easy, medium and hard keep a free pack between them.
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

/** First placement, after ten drawings: players who chose harder words start with harder packs. */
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
 * Change after every further ten drawings. A difficulty that is often chosen gets harder. One that is never chosen
 * moves closer: hard words get easier for careful players, easy words get harder for bold ones.
 */
export const placementSteps = () =>
  byChoices(({ easy, medium, hard }) => ({
    // Players who never draw hard words want easy ones, so these don't get harder.
    easy_pack_change: hard > 0 && (easy >= 5 || easy === 0) ? 1 : 0,
    medium_pack_change: medium >= 5 || (medium === 0 && hard >= 5) ? 1 : medium === 0 ? -1 : 0,
    hard_pack_change: hard >= 4 ? 1 : hard === 0 ? -1 : 0,
  }));

/** Returns the first and last pack of each difficulty, for groups of level 1, 2, 3 ... */
export const groupRanges = () =>
  Array.from({ length: 50 }, (_, index) => {
    const start = Math.floor(index / 2);
    return {
      easy: [start + 1, start + 4],
      medium: [start + 5, start + 9],
      hard: [start + 10, start + 14],
    };
  });
