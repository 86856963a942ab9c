import { readdirSync } from 'node:fs';
import { readFile, writeFile } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress } from 'node:zlib';
import type { Plugin } from 'vite';

const compress = promisify(brotliCompress);
const texts = /\.(html|js|css|svg|json|data)$/;

/** Writes a compressed copy of each built text file: the best compression is too slow to run for each request. */
export function compressPlugin(): Plugin {
  let folder = '';
  let isWritten = false;
  return {
    name: 'compress',
    // A phone's shell reads the uncompressed files, and a hosted project compresses them itself.
    apply: (_, { command, mode }) => command === 'build' && mode === 'production',
    configResolved: ({ root, build }) => {
      folder = resolve(root, build.outDir);
    },
    writeBundle: () => {
      isWritten = true;
    },
    closeBundle: async () => {
      // An error here would hide the one that ended the build.
      if (!isWritten) return;
      const files = readdirSync(folder, { recursive: true, encoding: 'utf8' });
      await Promise.all(
        files
          .filter((file) => texts.test(file))
          .map(async (file) => {
            const path = join(folder, file);
            await writeFile(`${path}.br`, await compress(await readFile(path)));
          }),
      );
    },
  };
}
