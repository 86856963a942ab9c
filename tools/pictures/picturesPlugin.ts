import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import type { Plugin } from 'vite';
import { allPictures } from '../../src/ui/pictures/pictureNames.ts';
import { notices } from './notices.ts';

const folder = fileURLToPath(new URL('../../assets/images/generated/', import.meta.url));

function version(): string {
  try {
    return (JSON.parse(readFileSync(`${folder}.made.json`, 'utf8')) as { version: string }).version;
  } catch {
    return 'none';
  }
}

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
      const names = new Set<string>(allPictures());
      server.middlewares.use((request, response, next) => {
        const name = /\/built\/pictures-\w+\/([\w/.-]+)\.svg/.exec(request.url ?? '')?.[1];
        if (!name || !names.has(name)) return next();
        response.setHeader('Content-Type', 'image/svg+xml');
        response.setHeader('Cache-Control', 'no-cache');
        response.end(readFileSync(`${folder}${name}.svg`));
      });
    },
    generateBundle() {
      // A picture of the list without a file fails the build here.
      for (const name of allPictures()) {
        const source = readFileSync(`${folder}${name}.svg`);
        this.emitFile({ type: 'asset', fileName: `built/pictures-${made}/${name}.svg`, source });
      }
      this.emitFile({ type: 'asset', fileName: 'notices.txt', source: notices() });
    },
  };
}
