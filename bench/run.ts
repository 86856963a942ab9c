import { readdirSync } from 'node:fs';

/** Reports one result: its name, the measured value, the target, and whether it is met. */
export type Report = (name: string, value: string, promise: string, ok: boolean) => void;

const [wanted = ''] = process.argv.slice(2);
const topics = readdirSync(import.meta.dirname)
  .flatMap((file) => /^(.*)\.bench\.ts$/.exec(file)?.[1] ?? [])
  .sort();
const chosen = topics.filter((topic) => topic.includes(wanted));
if (chosen.length === 0) {
  console.error(`Nothing is measured as ${wanted}. There is ${topics.join(', ')}.`);
  process.exit(1);
}
let broken = 0;

for (const topic of chosen) {
  console.log(`\n${topic}`);
  const { run } = (await import(`./${topic}.bench.ts`)) as { run: (report: Report) => Promise<void> };
  await run((name, value, promise, ok) => {
    if (!ok) broken += 1;
    console.log(`  ${ok ? '✓' : '✗'} ${name.padEnd(58)} ${value.padStart(14)}   ${promise}`);
  });
}
console.log(broken ? `\n${broken} figure(s) not met` : '\nAll figures met');
process.exit(broken ? 1 : 0);
