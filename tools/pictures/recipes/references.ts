import type { ReferencePicture } from '../../../src/ui/pictures/pictureNames.ts';
import { distance, type Line, readLinePicture } from '../../drawings/linePicture.ts';
import { type WordPicture, wordPictures } from '../../drawings/wordPictures.ts';
import { art, round } from '../kit/kit.ts';
import { outlines } from './outlines.ts';
import type { Recipe } from './recipe.ts';

/** Picture units between the corners of a painted area: the outline covers them. */
const coarse = 0.5;

/** An open curve holds paint as long as its ends lie near each other. */
function holdsPaint(line: Line): boolean {
  const length = line.slice(1).reduce((sum, point, index) => sum + distance(point, line[index]!), 0);
  return distance(line[0]!, line.at(-1)!) < length * 0.4;
}

const area = (line: Line) => `M${line.map(({ x, y }) => `${round(x)} ${round(y)}`).join('L')}Z`;

/** A page of a colouring book: outlines that are easy to follow, with a breath of the word's first colour. */
const page =
  ({ body, colors }: WordPicture): Recipe =>
  () => {
    const outlines = body.replace(/\s(stroke|fill|stroke-width|stroke-linecap|stroke-linejoin)="[^"]*"/g, '');
    const paint = `#${((colors[0] ?? 0) & 0xffffff).toString(16).padStart(6, '0')}`;
    const areas = readLinePicture(body, coarse).filter(holdsPaint).map(area);
    return art(
      320,
      320,
      `<g transform="translate(16 16) scale(12)"><g fill="${paint}" fill-opacity=".32">${areas.map((d) => `<path d="${d}"/>`).join('')}</g>` +
        `<g fill="none" stroke="#2B2B45" stroke-width="1.3" stroke-linecap="round" stroke-linejoin="round">${outlines}</g></g>`,
    );
  };

/** What players may place under their drawing and trace, by the word that it shows. */
export const references = (): [ReferencePicture, Recipe][] => [
  ...wordPictures().map((picture): [ReferencePicture, Recipe] => [
    `inspiration/words/${picture.word.toLowerCase()}`,
    page(picture),
  ]),
  ...outlines(),
];
