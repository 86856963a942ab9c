import { existsSync, readFileSync } from 'node:fs';

interface Alias {
  readonly parent: string;
  readonly hFlip?: boolean;
}
interface IconSet {
  readonly width?: number;
  readonly icons: Readonly<Record<string, { readonly body: string; readonly width?: number }>>;
  readonly aliases?: Readonly<Record<string, Alias>>;
}

/** The icon sets in use, by the kind of their shapes. */
export const iconSets = {
  lucide: 'lines',
  'lucide-lab': 'lines',
  tabler: 'lines',
  hugeicons: 'lines',
  'fluent-emoji-flat': 'colored',
  'game-icons': 'silhouette',
  mdi: 'silhouette',
} as const;
type IconSetName = keyof typeof iconSets;

export interface Icon {
  readonly kind: (typeof iconSets)[IconSetName];
  readonly body: string;
  /** Width of the square picture, in its own units. */
  readonly width: number;
}

/** Reads a file of an installed icon set. */
export function readIconSet(set: string, file: 'icons.json' | 'info.json' | 'package.json'): string {
  const path = new URL(`../../node_modules/@iconify-json/${set}/${file}`, import.meta.url);
  if (!existsSync(path)) throw new Error(`The picture set ${set} is missing: run "npm install"`);
  return readFileSync(path, 'utf8');
}

/** Our own pictures, "own/hill", for what no installed set shows. Those without a filled shape are line pictures. */
function ownPicture(name: string): Icon {
  const file = readFileSync(new URL(`../../assets/drawings/own/${name}.svg`, import.meta.url), 'utf8');
  const [, width, body = ''] = /viewBox="0 0 (\d+) \d+"[^>]*>\s*([\s\S]*?)\s*<\/svg>/.exec(file) ?? [];
  return { kind: body.includes('fill=') ? 'colored' : 'lines', body, width: Number(width) };
}

const loaded = new Map<string, IconSet>();

/** Reads a picture by its set and name, such as "lucide/sun". */
export function icon(path: string): Icon {
  const [setName = '', name = ''] = path.split('/');
  if (setName === 'own') return ownPicture(name);
  if (!Object.hasOwn(iconSets, setName)) throw new Error(`There is no picture set ${setName}`);
  const set = loaded.get(setName) ?? (JSON.parse(readIconSet(setName, 'icons.json')) as IconSet);
  loaded.set(setName, set);
  const alias = set.aliases?.[name];
  if (alias?.hFlip) throw new Error(`${path} is only ${alias.parent} the other way round`);
  const found = set.icons[name] ?? set.icons[alias?.parent ?? ''];
  if (!found) throw new Error(`There is no picture ${path}`);
  return {
    kind: iconSets[setName as IconSetName],
    body: found.body,
    width: found.width ?? set.width ?? 16,
  };
}
