import { expect, onTestFinished } from 'vitest';

/**
 * For trouble that a test provokes itself: keeps messages that begin so out of what is printed, and fails the test if
 * none comes. Everything else is still printed.
 */
export function expectLog(level: 'error' | 'warn', beginning: string): void {
  const print = console[level];
  let count = 0;
  console[level] = (...parts: unknown[]) => {
    if (String(parts[0]).startsWith(beginning)) count += 1;
    else print(...parts);
  };
  onTestFinished(() => {
    console[level] = print;
    expect(count, `logs of "${beginning}"`).toBeGreaterThan(0);
  });
}
