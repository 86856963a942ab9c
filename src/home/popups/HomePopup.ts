import type { GameModel } from '../../data/games/GameModel';
import type { Target } from '../../ui/motion/play';

/** One time that the player is at home. */
export interface HomeVisit {
  /** From a game. */
  readonly returning: boolean;
  archive(games: readonly GameModel[]): void;
}

/** Points at something on home, and waits until the player sees that. */
export interface Hint {
  readonly about: Target;
  readonly show: Show;
}

/**
 * Returns a function to show the popup, or a hint, or nothing while it isn't due. What is shown once only is marked as shown when
 * it is shown: another visit may come first.
 */
export type HomePopup = (visit: HomeVisit) => Due | Promise<Due>;
export type Due = Show | Hint | undefined;
export type Show = () => void;
