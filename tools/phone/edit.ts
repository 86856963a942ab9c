import { readFileSync, writeFileSync } from 'node:fs';

/** Replaces passages of a file. Throws if one is missing, since the file then comes from another version. */
export function edit(path: string, ...changes: readonly (readonly [passage: RegExp, text: string])[]): void {
  let content = readFileSync(path, 'utf8');
  for (const [passage, text] of changes) {
    if (content.search(passage) < 0) throw new Error(`${path} has no ${passage}`);
    content = content.replace(passage, text);
  }
  writeFileSync(path, content);
}
