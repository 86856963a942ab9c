import { fileURLToPath } from 'node:url';
import { normalizePath, type Rolldown } from 'vite';

type Modules = Pick<Rolldown.PluginContext, 'getModuleInfo'>;

const source = normalizePath(fileURLToPath(new URL('../../src/', import.meta.url)));
/** Browser versions of phone plugins that are needed before the first screen. */
const browserParts = /\/@capacitor\/(?:app|network|preferences)\/.*\/web\.js$/;

/**
 * Bundles the code that is needed when the game opens into a few files. By default each part that two pages share
 * gets its own file, and dozens of small files cost more in requests than in code.
 */
export function pageFiles(): Rolldown.CodeSplittingGroup {
  let nameOf: ((id: string) => string | null) | undefined;
  return {
    debugName: 'first pages',
    includeDependenciesRecursively: false,
    name: (id, modules) => {
      nameOf ??= planFiles(modules);
      return nameOf(id);
    },
  };
}

function planFiles(modules: Modules): (id: string) => string | null {
  const neededBy = (...files: string[]) => withImports(modules, files);
  // Every player sees the loading screen first. In a file of its own it would take one more round trip.
  const start = neededBy('main.tsx', 'account/LoadingScreen.tsx');
  const player = neededBy('app/registerUserServices.ts');
  const home = neededBy('home/HomePage.tsx');
  const rooms = neededBy('app/features/groups.ts', 'app/features/events.ts');
  // New players see it before home. Other players never load it.
  const tutorial = neededBy('tutorial/FtuePage.tsx');
  return (id) => {
    if (start.has(id) || browserParts.test(id)) return 'start';
    if (player.has(id)) return 'player';
    if (home.has(id)) return tutorial.has(id) ? 'common' : 'home';
    return rooms.has(id) && !tutorial.has(id) ? 'rooms' : null;
  };
}

function withImports(modules: Modules, files: readonly string[]): Set<string> {
  const found = new Set(files.map((file) => source + file));
  for (const id of found) {
    for (const imported of modules.getModuleInfo(id)?.importedIds ?? []) found.add(imported);
  }
  return found;
}
