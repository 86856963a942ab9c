import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { expect, test } from 'vitest';

const read = (file: string) => readFileSync(file, 'utf8');

/**
 * Class names that a component uses but its style sheet lacks. TypeScript doesn't notice, and the element loses its
 * style.
 */
function missingClasses(component: string): string[] {
  const code = read(component);
  return [...code.matchAll(/import (\w+) from '([^']+\.module\.css)'/g)].flatMap(([, name, address]) => {
    const sheet = read(join(dirname(component), address!)).replace(/\/\*.*?\*\//gs, '');
    return [...code.matchAll(new RegExp(`\\b${name}\\.(\\w+)`, 'g'))]
      .map(([, className]) => className!)
      .filter((className) => className !== 'module' && !new RegExp(`\\.${className}\\b`).test(sheet))
      .map((className) => `${component}: ${className}`);
  });
}

test('every class that a component uses is in its style sheet', () => {
  const components = readdirSync('src', { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith('.tsx'))
    .map((file) => join('src', file));
  expect(components.length).toBeGreaterThan(100);
  expect(components.flatMap(missingClasses)).toEqual([]);
});
