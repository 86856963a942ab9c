import { readdirSync } from 'node:fs';

/** Reports one result: its name, the measured value, the target, and whether it is met. */
export type Report = (name: string, value: string, promise: string, ok: boolean) => void;

const [only] = process.argv.slice(2);
let broken = 0;

for (const file of readdirSync(import.meta.dirname)
  .filter((name) => name.endsWith('.bench.ts'))
  .sort()) {
  if (only && !file.includes(only)) continue;
  console.log(`\n${file.replace('.bench.ts', '')}`);
  const { run } = (await import(`./${file}`)) as { run: (report: Report) => Promise<void> };
  await run((name, value, promise, ok) => {
    if (!ok) broken += 1;
    console.log(`  ${ok ? '✓' : '✗'} ${name.padEnd(58)} ${value.padStart(14)}   ${promise}`);
  });
}
console.log(broken ? `\n${broken} figure(s) not met` : '\nAll figures met');
process.exit(broken ? 1 : 0);
