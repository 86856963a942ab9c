import { type CSSProperties, type ReactNode, type Ref, useImperativeHandle, useRef, useState } from 'react';
import { type Motion, motions, reversed } from './motions';
import { type PlayOptions, play, propertiesOf } from './play';

/** Shows and hides an element from a script. Both promises resolve when done, at once if nothing changes. */
export interface RevealHandle {
  readonly element: HTMLDivElement | null;
  readonly shown: boolean;
  show(options?: PlayOptions): Promise<void>;
  hide(options?: PlayOptions): Promise<void>;
  /** Hides it without an animation, so that it can be shown again. */
  reset(): void;
}

interface RevealProps {
  readonly ref: Ref<RevealHandle>;
  readonly children: ReactNode;
  readonly motion?: Motion;
  /** True if it is visible from the start. */
  readonly shown?: boolean;
  readonly className?: string;
  readonly style?: CSSProperties;
}

/** Takes up its space while hidden, so that nothing jumps when it appears. */
export function Reveal({
  ref,
  children,
  motion = motions.pop,
  shown = false,
  className,
  style,
}: RevealProps) {
  const element = useRef<HTMLDivElement>(null);
  const state = useRef({ shown, turn: 0, running: Promise.resolve() });
  const [first] = useState(() => ({
    isHidden: !shown,
    style: shown ? {} : hiddenStyle(motion),
  }));

  useImperativeHandle(ref, () => {
    const turnTo = (show: boolean, options?: PlayOptions) => {
      const now = state.current;
      if (now.shown === show) return now.running;
      now.shown = show;
      const turn = ++now.turn;
      if (show) setHidden(element.current, false);
      now.running = play(element.current, show ? motion : reversed(motion), options).then(() => {
        if (!show && turn === now.turn) setHidden(element.current, true);
      });
      return now.running;
    };
    return {
      get element() {
        return element.current;
      },
      get shown() {
        return state.current.shown;
      },
      show: (options) => turnTo(true, options),
      hide: (options) => turnTo(false, options),
      reset() {
        state.current = { shown: false, turn: state.current.turn + 1, running: Promise.resolve() };
        for (const animation of element.current?.getAnimations() ?? []) animation.cancel();
        setHidden(element.current, true);
        Object.assign(element.current?.style ?? {}, hiddenStyle(motion));
      },
    };
  }, [motion]);

  return (
    <div
      ref={element}
      className={className}
      style={{ ...style, ...first.style }}
      data-resting={first.isHidden || undefined}
    >
      {children}
    </div>
  );
}

const hiddenStyle = (motion: Motion): CSSProperties => ({
  visibility: 'hidden',
  ...propertiesOf(motion.frames[0]),
});

function setHidden(element: HTMLElement | null, isHidden: boolean): void {
  if (!element) return;
  element.style.visibility = isHidden ? 'hidden' : '';
  element.toggleAttribute('data-resting', isHidden);
}
