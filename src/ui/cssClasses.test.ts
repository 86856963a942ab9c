import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { expect, test } from 'vitest';

const files = readdirSync('src', { recursive: true, encoding: 'utf8' }).map((file) => join('src', file));

/** The classes of each style sheet. */
const written = new Map(
  files
    .filter((file) => file.endsWith('.module.css'))
    .map((file) => {
      const rules = readFileSync(file, 'utf8').replace(/\/\*.*?\*\//gs, '');
      return [file, new Set([...rules.matchAll(/\.([a-z]\w*)(?=[^{}]*\{)/gi)].map(([, name]) => name!))];
    }),
);

/** The classes of a style sheet that a component uses; undefined if it looks them up by a name of its data. */
function usedClasses(code: string, sheetName: string): string[] | undefined {
  if (code.includes(`${sheetName}[`)) return undefined;
  return [...code.matchAll(new RegExp(`\\b${sheetName}\\.(\\w+)`, 'g'))]
    .map(([, name]) => name!)
    .filter((name) => name !== 'module');
}

// TypeScript notices neither.
test('every class that a component uses is in its style sheet, and no style sheet has others', () => {
  const missing: string[] = [];
  const unused = new Map([...written].map(([sheet, classes]) => [sheet, new Set(classes)]));
  for (const file of files.filter((name) => /\.tsx?$/.test(name))) {
    const code = readFileSync(file, 'utf8');
    for (const [, name, address] of code.matchAll(/import (\w+) from '([^']+\.module\.css)'/g)) {
      const sheet = join(dirname(file), address!);
      const used = usedClasses(code, name!);
      if (!used) unused.delete(sheet);
      for (const className of used ?? []) {
        if (!written.get(sheet)?.has(className)) missing.push(`${file}: ${className}`);
        unused.get(sheet)?.delete(className);
      }
    }
  }
  expect(written.size).toBeGreaterThan(100);
  expect(missing).toEqual([]);
  expect([...unused].filter(([, classes]) => classes.size > 0)).toEqual([]);
});
