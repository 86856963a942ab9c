import type { Rolldown } from 'vite';

type Modules = Pick<Rolldown.PluginContext, 'getModuleInfo'>;

const source = new URL('../../src/', import.meta.url).pathname;
/** Browsers' versions of what phones bring along. These are used before the first screen can show. */
const browserParts = /\/@capacitor\/(?:app|network|preferences)\/.*\/web\.js$/;

/**
 * What players wait for when the game opens comes in a few files. By itself each part that two pages share becomes
 * one, and dozens of small files cost more in requests than in code.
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
  // Everybody sees the loading screen first: fetched by itself it would only come one trip over the line later.
  const start = neededBy('main.tsx', 'account/LoadingScreen.tsx');
  const player = neededBy('app/registerUserServices.ts');
  const home = neededBy('home/HomePage.tsx');
  const rooms = neededBy('app/features/groups.ts', 'app/features/events.ts');
  // Newcomers see it before home, and nobody else needs it.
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
