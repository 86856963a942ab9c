import { useContext, useEffect, useEffectEvent } from 'react';
import type { Release } from '../../state/Disposer';
import { appNavigator } from '../../ui/navigation/Navigator';
import { PageKey } from '../../ui/navigation/pageHooks';
import { closePopups } from '../../ui/overlays/overlays';
import { closeAboveHome } from '../home/homeNavigation';

/** Answers of the player to the question about an unfinished turn. Closing the question changes nothing. */
export interface TurnChoice {
  /** Returns to the unfinished turn. */
  stay(): void;
  /** Closes the unfinished turn and opens the other one. */
  leave(): void;
}

/** A turn in which the player is choosing a word, drawing or guessing. */
export interface UnfinishedTurn {
  /**
   * The opponent's id. In groups, the id of the canvas to draw on, or of the drawing to guess. Undefined once there is
   * nothing left to play: then a tap on a new turn never leads back here.
   */
  readonly about: string | undefined;
  readonly page: number | undefined;
  /** Asks the player before another turn opens. Undefined if nothing would be lost. */
  readonly ask?: (choice: TurnChoice) => void;
}

const turns = new Set<UnfinishedTurn>();

/** Registers a turn. Returns a function to call when it is over. */
export function beginTurn(turn: UnfinishedTurn): Release {
  turns.add(turn);
  return () => void turns.delete(turn);
}

/** Registers the turn of the calling page until `isOver` is true. */
export function useUnfinishedTurn(
  about: string | undefined,
  isOver: boolean,
  ask?: UnfinishedTurn['ask'],
): void {
  const page = useContext(PageKey);
  const askLatest = useEffectEvent((choice: TurnChoice) => ask?.(choice));
  const asks = ask !== undefined;
  useEffect(() => {
    if (isOver) return;
    return beginTurn({ about, page, ...(asks && { ask: askLatest }) });
  }, [about, page, isOver, asks]);
}

/**
 * Call this to open a turn, or to leave one by a link or a banner. If the wanted turn is already open, its page is shown
 * again. If another turn is unfinished, the player is asked before `open` runs.
 */
export function enterTurn(about: string | undefined, open: () => void | Promise<void>): void | Promise<void> {
  const { value: pages } = appNavigator.stack;
  const begun = [...turns].filter(({ page }) => pages.some(({ key }) => key === page));
  // A page registers the end of its game in addition to its turn, in any order.
  const turn = begun.find((each) => each.about === undefined) ?? begun.at(-1);
  if (!turn) return open();
  const stay = () => appNavigator.popUntil(({ key }) => key === turn.page);
  if (turn.about !== undefined && turn.about === about) return stay();
  const leave = () => {
    closeAboveHome();
    void open();
  };
  if (!turn.ask) return leave();
  // Among them may be the same question about another turn, if the player has tapped two banners.
  closePopups(appNavigator.top?.key);
  turn.ask({ stay, leave });
}
