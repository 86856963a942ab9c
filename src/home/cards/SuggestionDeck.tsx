import { startTransition, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { service } from '../../registry/services';
import { listen } from '../../state/listen';
import { useStream } from '../../state/useBloc';
import { inNextFrame } from '../../state/waits';
import { prefersReducedMotion } from '../../ui/motion/prefersReducedMotion';
import { useOnTop } from '../../ui/navigation/pageHooks';
import { cardView } from './cardViews';
import { followHomeCards } from './followHomeCards';
import { HomeCardsKey } from './HomeCards';
import styles from './SuggestionDeck.module.css';

const turnTime = 10_000;
/** Stops after a minute, to save battery. */
const maxTurns = 6;

/** The first card and the edge of the next one. */
const cardsInSight = 2;

/**
 * Large cards that suggest what to do next: play a turn, start a game, invite a friend. Those out of sight come one by
 * one, as soon as the deck is to be whole: a slow phone takes 30 ms for each and its pictures.
 */
export function SuggestionDeck({ isWhole }: { isWhole: boolean }) {
  const deck = useRef<HTMLDivElement>(null);
  const memory = service(HomeCardsKey);
  const [suggestions] = useState(() => followHomeCards(memory));
  const suggested = useStream(suggestions, memory.latest);
  const all = useMemo(() => suggested.map(cardView), [suggested]);
  const [count, setCount] = useState(cardsInSight);
  const cards = all.slice(0, count);
  const isNextDue = isWhole && count < all.length;
  useEffect(() => {
    if (isNextDue) startTransition(() => setCount(count + 1));
  }, [isNextDue, count]);
  const firstKey = cards[0]?.key;
  useAutoScroll(deck, firstKey);
  // biome-ignore lint/correctness/useExhaustiveDependencies: news come first, and the player sees them
  useLayoutEffect(() => inNextFrame(() => deck.current?.scrollTo({ left: 0 })), [firstKey]);
  return (
    <div ref={deck} className={styles.deck}>
      {cards}
    </div>
  );
}

/**
 * Scrolls to the next card every ten seconds, once through the deck. A touch postpones it; a new first card restarts
 * it.
 */
function useAutoScroll(deck: React.RefObject<HTMLDivElement | null>, news: unknown): void {
  const onTop = useOnTop();
  // biome-ignore lint/correctness/useExhaustiveDependencies: news are to be read, too
  useEffect(() => {
    const frame = deck.current;
    if (!frame || !onTop || prefersReducedMotion()) return;
    let touched = -Infinity;
    let turns = 0;
    const touch = () => {
      touched = performance.now();
      turns = 0;
    };
    const release = listen(frame, { pointerdown: touch, touchmove: touch }, { passive: true });
    const timer = setInterval(() => {
      const card = frame.firstElementChild;
      const isSeen = !document.hidden && !frame.closest('[inert]');
      if (!card || !isSeen || performance.now() - touched < turnTime) return;
      const atEnd = frame.scrollLeft + frame.clientWidth >= frame.scrollWidth - 2;
      turns += 1;
      // Ends by scrolling back to the first card.
      const isLast = atEnd || turns === maxTurns;
      if (isLast) clearInterval(timer);
      frame.scrollTo({ left: isLast ? 0 : frame.scrollLeft + card.clientWidth, behavior: 'smooth' });
    }, turnTime);
    return () => {
      clearInterval(timer);
      release();
    };
  }, [deck, onTop, news]);
}
