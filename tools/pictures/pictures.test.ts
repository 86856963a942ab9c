import { expect, it } from 'vitest';
import { allPictures } from '../../src/ui/pictures/pictureNames.ts';
import { draw } from './kit/svg.ts';
import { licenseNotices } from './licenseNotices.ts';
import { recipes } from './recipes/recipes.ts';
import { references } from './recipes/references.ts';

it('draws every listed picture completely', () => {
  expect(recipes.map(([name]) => name).sort()).toEqual(allPictures().sort());
  const faults = [...recipes, ...references()].flatMap(([name, recipe]) => {
    const drawing = draw(recipe);
    const ids = [...drawing.matchAll(/\sid="([^"]+)"/g)].map(([, id]) => id);
    const used = [...drawing.matchAll(/(?:url\(|href=")#([^")]+)/g)].map(([, id]) => id);
    const lostSteps = [...drawing.matchAll(/<filter.*?<\/filter>/gs)].flatMap(([filter]) =>
      [...filter.matchAll(/ in2?="(?!Source)([^"]+)"/g)].filter(
        ([, step]) => !filter.includes(` result="${step}"`),
      ),
    );
    return [
      ...lostSteps.map(([, step]) => `${name} has a filter without its step ${step}`),
      ...used.filter((id) => !ids.includes(id)).map((id) => `${name} uses ${id}, which isn't there`),
      ...(new Set(ids).size < ids.length ? [`${name} has two parts of one name`] : []),
      ...(/NaN|undefined|Infinity/.test(drawing) ? [`${name} has a broken number`] : []),
    ];
  });
  expect(faults).toEqual([]);
});

it('names the packages that the game contains, each with its licence', () => {
  const modules = ['rxjs/dist/esm/index.js', '@firebase/app/dist/index.js', '@firebase/util/dist/index.js'];
  const notices = licenseNotices(
    modules.map((module) => `\0${process.cwd()}/node_modules/${module}?commonjs`),
  );
  expect(notices).toMatch(/^rxjs\n\n\s+Apache License/m);
  expect(notices).toMatch(/^@firebase\/app, @firebase\/util\n\n\s+Apache License/m);
});
