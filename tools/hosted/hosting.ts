import type { Dirent } from 'node:fs';

const cachedForever = 'public, max-age=31536000, immutable';

const header = (source: string, key: string, value: string) => ({ source, headers: [{ key, value }] });

/** Returns how the project serves the game. `built` lists the content of the folder with built files. */
export function hosting(built: ReadonlyArray<Pick<Dirent, 'name' | 'isDirectory'>>, region?: string) {
  const namesOf = (isFolder: boolean) =>
    built
      .filter((entry) => entry.isDirectory() === isFolder)
      .map(({ name }) => name)
      .join('|');
  return {
    public: 'game',
    rewrites: [
      { source: '/backend/**', function: { functionId: 'backend', region } },
      // Matches only the top folder: a missing file of the game must not return the page, or browsers would cache
      // that.
      { source: '/*', destination: '/index.html' },
    ],
    // As on the local backend: a cached page would ask for files of the last version. Later entries override earlier
    // ones.
    headers: [
      header('**', 'cache-control', 'no-cache'),
      // Lists the names, since headers apply to missing files, too, and a cached "missing" would last after the next
      // version brings the file.
      header(`/built/@(${namesOf(false)})`, 'cache-control', cachedForever),
      header(`/built/@(${namesOf(true)})/**`, 'cache-control', cachedForever),
      header('/backend/**', 'cache-control', 'no-store'),
      // Phones read this file to learn whether invitations may open the app.
      header('/.well-known/apple-app-site-association', 'content-type', 'application/json'),
      // In a phone's shell the game has another origin.
      header('/backend/alive', 'access-control-allow-origin', '*'),
    ],
  };
}
