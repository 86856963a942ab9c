// Refuses imports that break the layers in rules.ts, and use of the phone's clock in the game.
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path/posix';
import { type Import, importProblem } from './rules';

const importPattern =
  /^(?:import|export)\s+(type\s)?[^'";]*?from\s*'(\.[^']+)'|^import\s*'(\.[^']+)'|import\(\s*'(\.[^']+)'/gm;

function importsOf(file: string): Import[] {
  return [...readFileSync(file, 'utf8').matchAll(importPattern)].map(([, type, from, bare, late]) => ({
    from: file,
    to: join(dirname(file), from ?? bare ?? late ?? ''),
    isType: type !== undefined,
  }));
}

const files = ['src', 'server', 'tools', 'bench', 'e2e'].flatMap((folder) =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((file) => /\.tsx?$/.test(file))
    .map((file) => `${folder}/${file.replaceAll('\\', '/')}`),
);
const imports = files.flatMap(importsOf);
if (imports.length < files.length) throw new Error('The imports could not be read');
const refused = imports.flatMap((found) => {
  const reason = importProblem(found);
  return reason ? [`${found.from} may not import ${found.to}: ${reason}`] : [];
});
/**
 * The only file that may read the phone's clock, which can be wrong by days. It says how to get the time or measure a
 * span.
 */
const clock = 'src/backend/clock.ts';
for (const file of files) {
  if (!file.startsWith('src/') || file === clock || file.endsWith('.test.ts')) continue;
  if (/\bDate\.now\b|\bnew Date\(\)/.test(readFileSync(file, 'utf8')))
    refused.push(`${file} may not read the phone's clock: see ${clock}`);
}
for (const line of refused) console.error(line);
if (refused.length > 0) process.exitCode = 1;
else console.log(`${imports.length} imports of ${files.length} files keep to the layers`);
