import { expect, test } from 'vitest';
import { CrashLog } from './CrashLog';

test('the log accepts a few reports from each player per hour, and nothing else', () => {
  let now = 0;
  const written: string[] = [];
  const log = new CrashLog(
    (text) => written.push(text),
    () => now,
  );
  const report = { text: 'Error: lost\n    at draw (start.js:1:2)' };
  for (let time = 0; time < 20; time++) log.take('ada', report);
  expect(() => log.take('ada', report)).toThrow('Enough');
  log.take('bo', report);
  expect(written).toEqual(Array(21).fill(report.text));
  now = 3_600_000;
  log.take('ada', report);
  for (const sent of [null, 'x', {}, { text: 'x'.repeat(10_001) }]) {
    expect(() => log.take('ada', sent)).toThrow(/[Nn]ot a (report|text)/);
  }
  expect(written).toHaveLength(22);
});
