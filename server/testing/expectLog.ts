import { expect, onTestFinished } from 'vitest';

/**
 * For errors that a test causes on purpose: hides log messages that start with this text, and fails the test if there
 * are none. All other messages are still printed.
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
