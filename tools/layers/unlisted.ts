import { dirname } from 'node:path/posix';

/** Lists whose entries have files of their own beside them, with the way such an entry is declared. */
const lists = {
  'server/functions/index.ts': /^export const (\w+): FunctionTopic\b/gm,
  'src/home/cards/cardSources.ts': /^export const (\w+): CardSource\b/gm,
  'src/home/rows/rowSources.ts': /^export const (\w+): RowSource\b/gm,
  'src/home/popups/offerPopup.ts':
    /^export (?:const|(?:async )?function) (\w+)(?:\(.*\): (?:Promise<)?(?:Due|Show)|: HomePopup)\b/gm,
};
const serviceKey = /^export const (\w+) = serviceKey\b/gm;

/** Names entries that their list lacks, and services that nobody registers: none of them would ever run. */
export function unlisted(files: ReadonlyMap<string, string>): string[] {
  const shipped = [...files].filter(([file]) => !/\.test\.tsx?$|\/lab\//.test(file));
  function missing(folder: string, declaration: RegExp, list: string, advice: string): string[] {
    const declared = shipped
      .filter(([file]) => file.startsWith(`${folder}/`))
      .flatMap(([file, code]) => [...code.matchAll(declaration)].map(([, name = '']) => ({ file, name })));
    if (declared.length === 0) throw new Error(`Nothing in ${folder}/ is declared like ${declaration}`);
    const listed = new Set(list.match(/\w+/g));
    return declared
      .filter(({ name }) => !listed.has(name))
      .map(({ file, name }) => `${file}: ${name} ${advice}`);
  }
  const registrations = shipped.flatMap(([, code]) => code.match(/\bregister\(\s*\w+/g) ?? []).join();
  return [
    ...Object.entries(lists).flatMap(([list, declaration]) =>
      missing(dirname(list), declaration, files.get(list) ?? '', `does nothing until ${list} lists it`),
    ),
    ...missing('src', serviceKey, registrations, 'is registered nowhere: see src/registry/README.md'),
  ];
}
