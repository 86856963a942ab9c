import { useContext, useEffect, useRef } from 'react';
import type { Release } from '../../state/Disposer';
import { appNavigator } from '../../ui/navigation/Navigator';
import { PageKey } from '../../ui/navigation/pageHooks';
import { goHome } from '../home/homeNavigation';

/** What the player may answer. A question that is merely closed leaves everything as it is. */
export interface TurnChoice {
  /** Back to the unfinished turn. */
  stay(): void;
  /** On to the other one. The unfinished turn is closed. */
  leave(): void;
}

/** The player is choosing a word, drawing or guessing. */
export interface UnfinishedTurn {
  /** The opponent's id; in groups that of the canvas to draw on, or of the drawing to guess. */
  readonly about: string;
  readonly page: number | undefined;
  /** Asked before another turn opens. Without it there is nothing to lose. */
  readonly ask?: (choice: TurnChoice) => void;
}

const turns = new Set<UnfinishedTurn>();

/** To be released when the turn is over. */
export function beginTurn(turn: UnfinishedTurn): Release {
  turns.add(turn);
  return () => void turns.delete(turn);
}

/** Registers the turn that the calling page plays, until `isOver`. */
export function useUnfinishedTurn(about: string, isOver: boolean, ask?: UnfinishedTurn['ask']): void {
  const page = useContext(PageKey);
  const latest = useRef(ask);
  latest.current = ask;
  const asks = ask !== undefined;
  useEffect(() => {
    if (isOver) return;
    return beginTurn({ about, page, ...(asks && { ask: (choice) => latest.current?.(choice) }) });
  }, [about, page, isOver, asks]);
}

/**
 * Call this to open a turn, or to leave one by a link or a banner. If the wanted turn is already open, its page is shown
 * again. If another turn is unfinished, the player is asked before `open` runs.
 */
export function enterTurn(about: string | undefined, open: () => void | Promise<void>): void | Promise<void> {
  const { value: pages } = appNavigator.stack;
  const turn = [...turns].findLast(({ page }) => pages.some(({ key }) => key === page));
  if (!turn) return open();
  const stay = () => appNavigator.popUntil(({ key }) => key === turn.page);
  if (turn.about === about) return stay();
  const leave = () => {
    goHome();
    void open();
  };
  if (turn.ask) turn.ask({ stay, leave });
  else leave();
}
