import { readFileSync, writeFileSync } from 'node:fs';

/** Changes passages of a file; a passage that isn't there is an error, for the file is another's. */
export function edit(path: string, ...changes: readonly (readonly [passage: RegExp, text: string])[]): void {
  let content = readFileSync(path, 'utf8');
  for (const [passage, text] of changes) {
    if (content.search(passage) < 0) throw new Error(`${path} has no ${passage}`);
    content = content.replace(passage, text);
  }
  writeFileSync(path, content);
}
