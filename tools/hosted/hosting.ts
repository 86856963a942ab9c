import type { Dirent } from 'node:fs';

const kept = 'public, max-age=31536000, immutable';

const answer = (source: string, key: string, value: string) => ({ source, headers: [{ key, value }] });

/** How the project serves the game; `built` is what lies in its folder of built files. */
export function hosting(built: ReadonlyArray<Pick<Dirent, 'name' | 'isDirectory'>>, region?: string) {
  const namesOf = (isFolder: boolean) =>
    built
      .filter((entry) => entry.isDirectory() === isFolder && !entry.name.endsWith('.br'))
      .map(({ name }) => name)
      .join('|');
  return {
    public: 'game',
    // The project compresses by itself.
    ignore: ['**/*.br'],
    rewrites: [
      { source: '/backend/**', function: { functionId: 'backend', region } },
      // A missing file of the game is no page, and must not be kept as one.
      { source: '/*', destination: '/index.html' },
    ],
    // As on the local backend: a page that is kept would ask for files of the last version. What comes later counts.
    headers: [
      answer('**', 'cache-control', 'no-cache'),
      // By name, for the project says the same of files that are missing, and those may come with another version.
      answer(`/built/@(${namesOf(false)})`, 'cache-control', kept),
      answer(`/built/@(${namesOf(true)})/**`, 'cache-control', kept),
      answer('/backend/**', 'cache-control', 'no-store'),
      // Phones ask it whether invitations may open the app.
      answer('/.well-known/apple-app-site-association', 'content-type', 'application/json'),
      // In a phone's shell the game has an origin of its own.
      answer('/backend/alive', 'access-control-allow-origin', '*'),
    ],
  };
}
