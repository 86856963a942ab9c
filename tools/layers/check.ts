// Refuses imports that break the layers in rules.ts, code that never runs because its list lacks it, and use of the
// phone's clock in the game.
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path/posix';
import { type Import, importProblem } from './rules';
import { unlisted } from './unlisted';

const importPattern =
  /^(?:import|export)\s+(type\s)?[^'";]*?from\s*'(\.[^']+)'|^import\s*'(\.[^']+)'|import\(\s*'(\.[^']+)'/gm;

const importsOf = ([file, code]: readonly [file: string, code: string]): Import[] =>
  [...code.matchAll(importPattern)].map(([, type, from, bare, late]) => ({
    from: file,
    to: join(dirname(file), from ?? bare ?? late ?? ''),
    isType: type !== undefined,
  }));

const files = new Map(
  ['src', 'server', 'tools', 'bench', 'e2e'].flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' })
      .filter((file) => /\.tsx?$/.test(file))
      .map((file) => `${folder}/${file.replaceAll('\\', '/')}`)
      .map((file) => [file, readFileSync(file, 'utf8')]),
  ),
);
const imports = [...files].flatMap(importsOf);
if (imports.length < files.size) throw new Error('The imports could not be read');
const refused = imports.flatMap((found) => {
  const reason = importProblem(found);
  return reason ? [`${found.from} may not import ${found.to}: ${reason}`] : [];
});
refused.push(...unlisted(files));
/**
 * The only file that may read the phone's clock, which can be wrong by days. It says how to get the time or measure a
 * span.
 */
const clock = 'src/backend/clock.ts';
for (const [file, code] of files) {
  if (!file.startsWith('src/') || file === clock || file.endsWith('.test.ts')) continue;
  if (/\bDate\.now\b|\bnew Date\(\)/.test(code))
    refused.push(`${file} may not read the phone's clock: see ${clock}`);
}
for (const line of refused) console.error(line);
if (refused.length > 0) process.exitCode = 1;
else console.log(`${imports.length} imports of ${files.size} files keep to the layers`);
