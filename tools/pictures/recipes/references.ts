/*
 * Builds tracing pages from word lists, where each row gives a word and the pictures to place. The
 * icons are loaded, outlined and positioned when a page is drawn, while lists and colours are read
 * beforehand.
 */
import type { ReferencePicture } from '../../../src/ui/pictures/pictureNames.ts';
import { icon } from '../../drawings/icons.ts';
import { listedWords, wordColors } from '../../drawings/wordPictures.ts';
import { art, round } from '../kit/kit.ts';
import type { Recipe } from './recipe.ts';
import { outlined } from './tracing.ts';

const pageSize = 320;
const wholePage = [50, 50, 90];

/** Reads one picture of a page: "set/name", or "set/name@x,y,size,turn" in hundredths of the page and degrees. */
function placed(part: string, color: number | undefined): string {
  const [name = '', place] = part.split('@');
  const picture = icon(name.includes('/') ? name : `fluent-emoji-flat/${name}`);
  const [x = 0, y = 0, size = 0, turn = 0] = place ? place.split(',').map(Number) : wholePage;
  const unit = pageSize / 100;
  // Rounding a hundredfold value keeps two more decimals of the scale.
  const scale = round((Math.abs(size) * unit * 100) / picture.width) / 100;
  const flip = size < 0 ? `${-scale} ${scale}` : scale;
  // SVG applies these from last to first: centre the picture on the origin, scale, turn, then
  // move. Half the width serves for both axes, so pictures have to be square.
  const steps = [
    `translate(${round(x * unit)} ${round(y * unit)})`,
    turn ? `rotate(${turn})` : '',
    `scale(${flip})`,
    `translate(${-picture.width / 2} ${-picture.width / 2})`,
  ];
  return `<g transform="${steps.join('')}">${outlined(picture, color)}</g>`;
}

/** The pictures that players can trace, by the word that each shows. */
export function references(): [ReferencePicture, Recipe][] {
  const colors = wordColors();
  // Rows of this list keep just their first picture, whereas those of the other list keep all
  // their parts.
  const drawn = listedWords('words').map(([word, picture]) => [word, picture]);
  return [...drawn, ...listedWords('outlines')].map(([word = '', ...parts]) => {
    const color = colors.get(word)?.[0];
    const page = () => art(pageSize, pageSize, parts.map((part) => placed(part!, color)).join(''));
    return [`inspiration/words/${word.toLowerCase()}`, page];
  });
}
