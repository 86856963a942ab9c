/**
 * The folders of `src/` from the bottom up. Each may use the folders of the layers below its own. A folder that isn't
 * named here is a feature.
 */
const feature = 'feature';
const layers: readonly (readonly string[])[] = [
  ['settings', 'random', 'state'],
  ['backend'],
  ['records'],
  ['registry'],
  ['device'],
  ['data', 'ui'],
  ['services'],
  ['rounds'],
  // Parts of features. None of these knows a game.
  ['words', 'drawing', 'guessing', 'profile', 'economy', 'chat', 'sharing', 'inspiration'],
  // Combines several of the parts above.
  ['drawScreen'],
  [feature],
  ['app'],
  ['main'],
];

/**
 * Folders that may use others of their own layer. Before you add a pair: could the shared piece move down instead?
 */
const allowedInLayer: Readonly<Record<string, readonly string[]>> = {
  guessing: ['drawing'],
  economy: ['drawing', 'profile', 'words'],
  inspiration: ['drawing'],
  sharing: ['drawing', 'profile'],
  turns: ['games'],
  tutorial: ['games', 'turns'],
  home: ['account', 'games', 'tutorial', 'groups/membership', 'events', 'spotlight'],
  'groups/chat': ['groups/membership'],
  // Drawings for canvases are saved as pending moves, like those of games, so that they survive closing the game.
  'groups/play': ['groups/membership', 'turns'],
  'groups/quests': ['groups/membership', 'groups/play'],
};

/** Folders that the backend shares with the game: records and rules, never a view. */
const sharedWithServer = ['random', 'state', 'backend', 'records', 'data', 'words', 'drawing', 'guessing'];

export interface Import {
  readonly from: string;
  readonly to: string;
  /** True for type imports, which don't exist at run time. */
  readonly isType?: boolean;
}

/** Returns why a file may not import another one, or undefined if it may. Paths begin at the project's root. */
export function importProblem({ from, to, isType = false }: Import): string | undefined {
  const [user, used] = [folderOf(from), folderOf(to)];
  const isTest = /\.test\.tsx?$|^server\/testing\//.test(from);
  // Lab pages, made to try things out, combine features as the app does.
  const isLab = from.includes('/lab/');
  if (used === 'app' && user !== 'app' && user !== 'main') return 'only main.tsx starts the app';
  if (!to.startsWith('src/')) {
    const isOpen =
      to.startsWith('assets/') || !from.startsWith('src/') || (isTest && to.startsWith('server/'));
    return isOpen ? undefined : 'the game runs without what stands beside it';
  }
  if (user === used || isLab) return undefined;
  if (
    /^src\/backend\/(connection|local|hosted)\//.test(to) &&
    /^(src|server)\//.test(from) &&
    user !== 'app' &&
    !isTest
  ) {
    return 'only the app knows which backend it talks to';
  }
  if (from.startsWith('server/')) {
    const isShared = sharedWithServer.includes(used) && !/\.(tsx|css)$/.test(to);
    return isShared ? undefined : 'the backend shares records and rules with the game, nothing else';
  }
  if (!from.startsWith('src/')) return undefined;
  // The registry's interfaces use the types of the models in `data`.
  if (user === 'registry' && used === 'data' && isType) return undefined;
  const [above, below] = [layerOf(user), layerOf(used)];
  if (below < above || allowedInLayer[user]?.includes(used)) return undefined;
  return below > above ? `${user}/ is below ${used}/` : `${user}/ and ${used}/ stand side by side`;
}

/** Returns "drawing" for `src/drawing/Board.ts`. In `groups`, each inner folder counts by itself. */
function folderOf(path: string): string {
  const [, room = '', inner = ''] = path.split('/');
  if (room === 'groups' && !inner.includes('.')) return `${room}/${inner}`;
  return path.startsWith('src/') ? room.replace(/\..*/, '') : '';
}

function layerOf(room: string): number {
  const line = layers.findIndex((rooms) => rooms.includes(room));
  return line < 0 ? layers.findIndex(([name]) => name === feature) : line;
}
