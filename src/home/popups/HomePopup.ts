import type { GameModel } from '../../data/games/GameModel';
import type { Target } from '../../ui/motion/play';

/** A player's visit to home. */
export interface HomeVisit {
  /** True if the player comes back from a game. */
  readonly returning: boolean;
  archive(games: readonly GameModel[]): void;
}

/** Points at an element of home as soon as that is visible. */
export interface Hint {
  readonly about: Target;
  readonly show: Show;
}

/**
 * Returns a function that shows the popup, a hint, or undefined if nothing is due. Popups that show only once must be
 * marked as shown in that function and not before, since the visit may end without showing them.
 */
export type HomePopup = (visit: HomeVisit) => Due | Promise<Due>;
export type Due = Show | Hint | undefined;
export type Show = () => void;

/** Milliseconds for which the player sees home before a popup that covers it. */
export const lookAround = 1000;
