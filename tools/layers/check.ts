// Refuses imports that go against the order of the rooms: rules.ts states it.
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path/posix';
import { type Import, refusal } from './rules';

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
  const reason = refusal(found);
  return reason ? [`${found.from} may not import ${found.to}: ${reason}`] : [];
});
for (const line of refused) console.error(line);
if (refused.length > 0) process.exitCode = 1;
else console.log(`${imports.length} imports of ${files.length} files keep to the order of the rooms`);
