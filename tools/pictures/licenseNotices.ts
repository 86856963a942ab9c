import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { iconSets, readIconSet } from '../drawings/icons.ts';

const read = (path: string) => readFileSync(fileURLToPath(new URL(`../../${path}`, import.meta.url)), 'utf8');

interface SetInfo {
  name: string;
  author: { name: string; url: string };
  license: { title: string };
}

/** Returns the notice about the authors and licences of the pictures and fonts in the game. */
export function licenseNotices(): string {
  const sets = ['fluent-emoji', ...Object.keys(iconSets)].map((set) => {
    const { name, author, license } = JSON.parse(readIconSet(set, 'info.json')) as SetInfo;
    const terms = read(`assets/notices/${license.title.toLowerCase().replaceAll(' ', '-')}.txt`);
    return `${name} (${author.url})\n${license.title} License\n\nCopyright (c) ${author.name}\n\n${terms}`;
  });
  const fonts = [
    ['Lilita One', '@fontsource/lilita-one'],
    ['Nunito', '@fontsource-variable/nunito'],
  ].map(([name, folder]) => `${name}\n\n${read(`node_modules/${folder}/LICENSE`)}`);
  return `Pictures and lettering of the game are partly made from these sets.\n\n${[...sets, ...fonts].join(`\n${'-'.repeat(72)}\n\n`)}`;
}
