import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Plugin } from 'vite';
import { firstPictures } from '../../src/ui/pictures/firstPictures.ts';
import { allPictures, filmNames } from '../../src/ui/pictures/pictureNames.ts';
import { smallPictures } from '../../src/ui/pictures/smallPictures.ts';
import { lastMade, output } from './compose.ts';
import { readDrawing } from './filmStrip.ts';
import { licenseNotices } from './licenseNotices.ts';

const { version, drawings } = lastMade();

/**
 * Files that the game requests: single pictures, pages to trace, each sequence as one strip, and the bitmaps of small
 * pictures.
 */
const served = new Map<string, () => string | Uint8Array>([
  ...[...allPictures(), ...filmNames, ...Object.keys(drawings)].map(
    (name) => [`${name}.svg`, () => readDrawing(output, name)] as const,
  ),
  ...Object.keys(smallPictures)
    .map((name) => `small/${name}.webp`)
    .map((file) => [file, () => readFileSync(join(output, file))] as const),
]);

/**
 * Serves the drawn pictures. In a build their address changes with their content, so that browsers can cache them for
 * good.
 */
export function picturesPlugin(): Plugin {
  return {
    name: 'pictures',
    config: () => ({ define: { __PICTURES_VERSION__: JSON.stringify(version) } }),
    configureServer(server) {
      server.middlewares.use((request, response, next) => {
        const file = /\/built\/pictures-\w+\/([\w/.-]+)/.exec(request.url ?? '')?.[1] ?? '';
        const read = served.get(file);
        if (!read) return next();
        response.setHeader('Content-Type', file.endsWith('.svg') ? 'image/svg+xml' : 'image/webp');
        response.setHeader('Cache-Control', 'no-cache');
        response.end(read());
      });
    },
    transformIndexHtml: () =>
      Object.entries(firstPictures).map(([name, media]) => ({
        tag: 'link',
        attrs: { rel: 'preload', as: 'image', href: `/built/pictures-${version}/${name}.svg`, media },
        injectTo: 'body' as const,
      })),
    generateBundle(_options, bundle) {
      // Reads every file, so that a listed picture without one fails the build.
      for (const [file, read] of served) {
        this.emitFile({ type: 'asset', fileName: `built/pictures-${version}/${file}`, source: read() });
      }
      const modules = Object.values(bundle).flatMap((file) => (file.type === 'chunk' ? file.moduleIds : []));
      this.emitFile({ type: 'asset', fileName: 'notices.txt', source: licenseNotices(modules) });
    },
  };
}
