import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { expect, test } from 'vitest';
import { buildFunctions } from './buildFunctions';

test('the functions start by themselves, and name the packages that they need', async () => {
  // Where the packages of the project are found as well.
  mkdirSync('.cache', { recursive: true });
  const folder = mkdtempSync(`${process.cwd()}/.cache/functions-`);
  try {
    await buildFunctions(folder, undefined, false);
    const { main, dependencies } = JSON.parse(readFileSync(`${folder}/package.json`, 'utf8'));
    const functions = await import(/* @vite-ignore */ `${folder}/${main}`);
    expect(Object.keys(functions).sort()).toEqual(['backend', 'jobs', 'play', 'presence', 'storeFile']);
    expect(existsSync(`${folder}/assets/data/generated/drawings.json`)).toBe(true);
    expect(Object.keys(dependencies)).toEqual(['firebase-admin', 'firebase-functions']);
  } finally {
    rmSync(folder, { recursive: true });
  }
});
