import type { GameModel } from '../../data/games/GameModel';

/** One time that the player is at home. */
export interface HomeVisit {
  /** From a game. */
  readonly returning: boolean;
  archive(games: readonly GameModel[]): void;
}

/**
 * Returns a function to show the popup, or nothing while it isn't due. What is shown once only is marked as shown when
 * it is shown: another visit may come first.
 */
export type HomePopup = (visit: HomeVisit) => Show | undefined | Promise<Show | undefined>;
export type Show = () => void;
