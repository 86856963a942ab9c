import { join } from 'node:path';
import { edit } from './edit';

/**
 * Xcode packs only files that the project lists with a definition, a folder and a build phase. `id` is the beginning
 * of the file's ids there, 23 hexadecimal digits.
 */
export function listIosResource(project: string, file: string, id: string): void {
  const [build, reference] = [`${id}1`, `${id}2`];
  edit(
    join(project, 'App/App.xcodeproj/project.pbxproj'),
    [
      /(?<=Begin PBXBuildFile section \*\/\n)/,
      `		${build} /* ${file} in Resources */ = {isa = PBXBuildFile; fileRef = ${reference}; };\n`,
    ],
    [
      /(?<=Begin PBXFileReference section \*\/\n)/,
      `		${reference} /* ${file} */ = {isa = PBXFileReference; lastKnownFileType = text.plist.xml; path = "${file}"; sourceTree = "<group>"; };\n`,
    ],
    [/(?=\t+\w+ \/\* config\.xml \*\/,\n)/, `				${reference},\n`],
    [/(?=\t+\w+ \/\* config\.xml in Resources \*\/,\n)/, `				${build},\n`],
  );
}
