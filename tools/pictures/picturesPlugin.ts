import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import type { Plugin } from 'vite';
import {
  allPictures,
  filmNames,
  frameNames,
  type PictureName,
  sequenceOf,
} from '../../src/ui/pictures/pictureNames.ts';
import { filmStrip } from './filmStrip.ts';
import { notices } from './notices.ts';

const folder = fileURLToPath(new URL('../../assets/images/generated/', import.meta.url));

function version(): string {
  try {
    return (JSON.parse(readFileSync(`${folder}.made.json`, 'utf8')) as { version: string }).version;
  } catch {
    return 'none';
  }
}

const drawn = (name: PictureName) => readFileSync(`${folder}${name}.svg`, 'utf8');

/** What the game asks for: every single picture, and every sequence as one strip. */
const served = new Map<string, () => string>([
  ...allPictures().map((name) => [name, () => drawn(name)] as const),
  ...filmNames.map((film) => [film, () => filmStrip(frameNames(sequenceOf(film)).map(drawn))] as const),
]);

/**
 * Serves the drawn pictures, and puts them into the build under an address that changes
 * with their content, so that browsers may keep them for ever.
 */
export function picturesPlugin(): Plugin {
  const made = version();
  return {
    name: 'pictures',
    config: () => ({ define: { __PICTURES_VERSION__: JSON.stringify(made) } }),
    configureServer(server) {
      server.middlewares.use((request, response, next) => {
        const name = /\/built\/pictures-\w+\/([\w/.-]+)\.svg/.exec(request.url ?? '')?.[1];
        const read = served.get(name ?? '');
        if (!read) return next();
        response.setHeader('Content-Type', 'image/svg+xml');
        response.setHeader('Cache-Control', 'no-cache');
        response.end(read());
      });
    },
    generateBundle() {
      // A picture of the list without a file fails the build here.
      for (const [name, read] of served) {
        this.emitFile({ type: 'asset', fileName: `built/pictures-${made}/${name}.svg`, source: read() });
      }
      this.emitFile({ type: 'asset', fileName: 'notices.txt', source: notices() });
    },
  };
}
