import { type ReactNode, type Ref, useImperativeHandle, useRef } from 'react';
import type { Choreography } from '../motion/Choreography';
import { partsRendered } from '../motion/DelayedRender';
import { screenSize } from '../units';
import styles from './celebration.module.css';
import { type Praise, PraiseImage } from './PraiseImage';
import { RisingReveal, type RisingRevealHandle } from './RisingReveal';

export interface PraisedTitleHandle {
  /**
   * Shows praise and title in the middle of the screen, then moves them up to their places. Afterwards the rest of the
   * celebration is rendered.
   */
  play(scene: Choreography): Promise<void>;
}

interface PraisedTitleProps {
  /** Every fifth game of a streak has its own words of praise. */
  readonly streak?: number;
  /** Replaces the praise for the streak. */
  readonly praise?: Praise;
  readonly children: ReactNode;
  readonly ref: Ref<PraisedTitleHandle>;
}

const nowhere = { top: 0, height: 0 };
const boxOf = (element: Element | null | undefined) => element?.getBoundingClientRect() ?? nowhere;

/** The start of every celebration: a large word of praise and what it is for. */
export function PraisedTitle({ streak, praise: words, children, ref }: PraisedTitleProps) {
  const praise = useRef<RisingRevealHandle>(null);
  const title = useRef<RisingRevealHandle>(null);
  useImperativeHandle(
    ref,
    () => ({
      async play(scene) {
        const { height } = screenSize();
        const praiseBox = boxOf(praise.current?.element);
        const titleBox = boxOf(title.current?.element);
        const praiseWay = height / 2 - titleBox.height - praiseBox.top - praiseBox.height / 2;
        void praise.current?.show({ x: 0, y: praiseWay });
        await scene.wait(100);
        void title.current?.show({ x: 0, y: height / 2 - titleBox.top });
        await scene.wait(1000);
        await scene.step(partsRendered());
      },
    }),
    [],
  );
  return (
    <>
      <div className={styles.praiseRoom}>
        <PraiseImage ref={praise} streak={streak} praise={words} />
      </div>
      <RisingReveal ref={title} wayTime={400} className={styles.title}>
        {children}
      </RisingReveal>
    </>
  );
}
