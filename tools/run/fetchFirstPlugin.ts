import { fileURLToPath } from 'node:url';
import type { Plugin } from 'vite';

const file = fileURLToPath(new URL('../../src/ui/loading/fetchFirst.ts', import.meta.url));

/** Puts `fetchFirst` in the place of the builder's own function around each `import()`. */
export function fetchFirstPlugin(): Plugin {
  let isInPlace = false;
  return {
    name: 'fetch-first',
    apply: 'build',
    enforce: 'pre',
    config: () => ({
      // By default a script that needs no others isn't named.
      build: {
        modulePreload: { resolveDependencies: (file, others) => (others.length > 0 ? others : [file]) },
      },
    }),
    load: {
      filter: { id: /vite\/preload-helper/ },
      handler: () => {
        isInPlace = true;
        return `
          import { fetchFirst } from ${JSON.stringify(file)};
          export { fetchFirst as __vitePreload };
          export const __vitePreloadThunk = async (load, files) => (await fetchFirst(load, files))?.();
        `;
      },
    },
    buildEnd(error) {
      if (!error && !isInPlace) throw new Error('The builder has another function around `import()` now');
    },
  };
}
