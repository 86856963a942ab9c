import { existsSync } from 'node:fs';
import { basename } from 'node:path';
import type { HostedSettings } from '../../src/backend/hosted/hostedSettings';
import type { HostedShell } from './ShellSettings';

/** Reads the settings that only a phone's shell needs. Throws one error that names all missing ones. */
export function readHostedShell(
  { facebookApp }: Pick<HostedSettings, 'facebookApp'>,
  fileName: string,
  environment: Readonly<Record<string, string | undefined>>,
): HostedShell {
  const { PROJECT_FILE: projectFile = '', FACEBOOK_TOKEN: facebookToken = '' } = environment;
  const isFile = basename(projectFile) === fileName && existsSync(projectFile);
  const missing = [
    !isFile && `PROJECT_FILE, the path of the ${fileName} that the project’s console hands out for this app`,
    !facebookApp && 'VITE_HOSTED_FACEBOOK_APP, the id of the game’s app at Facebook',
    !facebookToken && 'FACEBOOK_TOKEN, the client token of that app',
  ].filter(Boolean);
  if (missing.length === 0) return { projectFile, facebookApp, facebookToken };
  throw new Error(`A shell for the hosted project also needs:\n${missing.join('\n')}`);
}
