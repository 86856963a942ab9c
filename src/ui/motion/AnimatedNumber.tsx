import { useEffectEvent, useLayoutEffect, useRef } from 'react';
import { drawMotion } from './drawMotion';
import { prefersReducedMotion } from './prefersReducedMotion';

interface AnimatedNumberProps {
  readonly value: number;
  /** Milliseconds. */
  readonly duration?: number;
  readonly format?: (value: number) => string;
  readonly className?: string;
}

const plain = (value: number) => String(value);

/**
 * Counts from the shown number to the new one. Writes its text to the DOM directly, so that no frame renders React.
 */
export function AnimatedNumber({ value, duration = 400, format = plain, className }: AnimatedNumberProps) {
  const text = useRef<HTMLSpanElement>(null);
  const shown = useRef(value);
  const textOf = useEffectEvent(format);

  useLayoutEffect(() => {
    const write = (number: number) => {
      shown.current = number;
      if (text.current) text.current.textContent = textOf(number);
    };
    const from = shown.current;
    if (from === value || prefersReducedMotion()) {
      write(value);
      return;
    }
    return drawMotion(duration, (part) => write(part < 1 ? Math.round(from + (value - from) * part) : value));
  }, [value, duration]);

  return <span ref={text} className={className} />;
}
