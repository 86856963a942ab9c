import { type CSSProperties, type ReactNode, useEffect, useLayoutEffect, useRef } from 'react';
import type { GroupSlot } from '../../../records/groups/GroupSlot';
import { useBloc } from '../../../state/useBloc';
import type { Motion } from '../../../ui/motion/motions';
import { play } from '../../../ui/motion/play';
import { prefersReducedMotion } from '../../../ui/motion/prefersReducedMotion';
import { useOnChange } from '../../../ui/motion/useOnChange';
import { picture } from '../../../ui/pictures/picture';
import { BuyCanvasCard, CanvasCard } from './CanvasCard';
import styles from './CanvasCarousel.module.css';
import type { GroupHomeBloc } from './GroupHomeBloc';
import { useCanBuy } from './useCanBuy';

/** A canvas swings on its line when it reaches the middle. */
const sway: Motion = {
  frames: [
    { rotate: '0deg' },
    { rotate: '1.5deg', offset: 0.35 },
    { rotate: '-0.8deg', offset: 0.7 },
    { rotate: '0deg' },
  ],
  duration: 400,
  easing: 'ease-out',
};

interface CanvasCarouselProps {
  readonly bloc: GroupHomeBloc;
  readonly onPlay: (slot: GroupSlot) => void;
  readonly onBuy: () => unknown;
}

/** A scrolling row with the group's canvases. The player can play on the one in the middle. */
export function CanvasCarousel({ bloc, onPlay, onBuy }: CanvasCarouselProps) {
  const row = useRef<HTMLDivElement>(null);
  const canvases = useBloc(bloc, (state) => state.canvases);
  const index = useBloc(bloc, (state) => state.index);
  const canBuy = useCanBuy(bloc);
  const isKnown = canvases !== undefined;

  const placeOf = (place: number) =>
    (row.current?.children[place] as HTMLElement | undefined)?.offsetLeft ?? 0;
  const turnTo = (place: number, behavior: ScrollBehavior) =>
    row.current?.scrollTo({
      left: placeOf(place) - placeOf(0),
      behavior: prefersReducedMotion() ? 'instant' : behavior,
    });
  // biome-ignore lint/correctness/useExhaustiveDependencies: the place where the row opens
  useLayoutEffect(() => void turnTo(index, 'instant'), [isKnown]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the row is measured anew each time
  useEffect(() => {
    const turns = bloc.turns.subscribe(({ index, isSmooth }) =>
      requestAnimationFrame(() => turnTo(index, isSmooth ? 'smooth' : 'instant')),
    );
    return () => turns.unsubscribe();
  }, [bloc]);

  const onScroll = () => {
    const [frame, step] = [row.current, placeOf(1) - placeOf(0)];
    if (frame && step > 0) bloc.add({ type: 'PageTurnedEvent', index: Math.round(frame.scrollLeft / step) });
  };
  return (
    <div
      ref={row}
      className={styles.row}
      style={{ '--line': `url("${picture('groups/canvas_line')}")` } as CSSProperties}
      onScroll={onScroll}
      data-known={isKnown || undefined}
    >
      {canvases?.map((slot, place) => (
        <Place key={slot.id} isCurrent={place === index} onTurn={() => turnTo(place, 'smooth')}>
          <CanvasCard bloc={bloc} slot={slot} isCurrent={place === index} onPlay={onPlay} />
        </Place>
      ))}
      {canBuy && (
        <Place isCurrent={index === canvases?.length} onTurn={() => turnTo(canvases?.length ?? 0, 'smooth')}>
          <BuyCanvasCard bloc={bloc} isCurrent={index === canvases?.length} onTap={onBuy} />
        </Place>
      )}
    </div>
  );
}

interface PlaceProps {
  readonly isCurrent: boolean;
  /** Scrolls the canvas to the middle. A tap does only that until the canvas is there. */
  readonly onTurn: () => void;
  readonly children: ReactNode;
}

function Place({ isCurrent, onTurn, children }: PlaceProps) {
  const hung = useRef<HTMLDivElement>(null);
  useOnChange(isCurrent, () => {
    if (isCurrent) void play(hung, sway);
  });
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: a help for fingers; others find all canvases in the marks
    // biome-ignore lint/a11y/useKeyWithClickEvents: the same
    <div className={styles.place} onClick={isCurrent ? undefined : onTurn}>
      <div className={styles.hang}>
        <div
          ref={hung}
          className={styles.pegged}
          inert={!isCurrent}
          data-coach={isCurrent ? 'canvas' : undefined}
        >
          <img className={styles.line} src={picture('groups/canvas_line')} alt="" />
          {children}
        </div>
      </div>
    </div>
  );
}
