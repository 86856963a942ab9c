import { type ReactNode, type Ref, useImperativeHandle, useRef } from 'react';
import type { SoundName } from '../../registry/contracts/AudioService';
import { play } from '../motion/play';
import { playSound } from '../playSound';

export interface RisingRevealHandle {
  readonly element: HTMLDivElement | null;
  /** Pops up at this offset from its final position, in screen pixels, pauses and moves there. */
  show(from: { readonly x: number; readonly y: number }): Promise<void>;
}

interface RisingRevealProps {
  readonly ref: Ref<RisingRevealHandle>;
  readonly children: ReactNode;
  /** Milliseconds for the move to the final position. */
  readonly wayTime?: number;
  readonly sound?: SoundName;
  readonly className?: string;
}

const popTime = 300;
const restTime = 200;

/** Text that first appears in the middle of the screen and then moves to its place. */
export function RisingReveal({ ref, children, wayTime = 300, sound, className }: RisingRevealProps) {
  const element = useRef<HTMLDivElement>(null);
  useImperativeHandle(
    ref,
    () => ({
      get element() {
        return element.current;
      },
      async show({ x, y }) {
        if (!element.current) return;
        element.current.style.visibility = '';
        if (sound) playSound(sound, 1);
        const duration = popTime + restTime + wayTime;
        const translate = `${x}px ${y}px`;
        const frames = [
          { opacity: 0, scale: '0', translate, easing: 'cubic-bezier(0.34, 1.56, 0.64, 1)' },
          { opacity: 1, scale: '1', translate, offset: popTime / duration },
          {
            opacity: 1,
            scale: '1',
            translate,
            offset: (popTime + restTime) / duration,
            easing: 'cubic-bezier(0.22, 1, 0.36, 1)',
          },
          { opacity: 1, scale: '1', translate: '0 0' },
        ];
        await play(element, { frames, duration });
      },
    }),
    [wayTime, sound],
  );
  return (
    <div ref={element} className={className} style={{ visibility: 'hidden' }}>
      {children}
    </div>
  );
}
