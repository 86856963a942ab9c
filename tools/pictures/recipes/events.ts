import {
  type Art,
  art,
  framed,
  letters,
  lit,
  orangeCloth,
  plain,
  put,
  ribbon,
  sticker,
  tile,
} from '../kit/kit.ts';
import { metals, mysteryBox } from './treasure.ts';

export const token = (): Art =>
  art(
    50,
    50,
    `<circle cx="25" cy="27" r="23" fill="#A85B04"/><circle cx="25" cy="24.5" r="23" fill="${lit('#FFF0A0', '#FFB21E')}"/><circle cx="25" cy="24.5" r="18" fill="#4A1FC4"/><circle cx="25" cy="25.5" r="17" fill="${lit('#9A6BFF', '#6236FF')}"/>${put(plain('high-voltage'), 25, 25, 28)}<path d="M7 18Q10.5 9 19 5.5" fill="none" stroke="#fff" stroke-opacity=".85" stroke-width="2.6" stroke-linecap="round"/>`,
  );

const socket = (turn: number) => () =>
  art(
    120,
    120,
    `<g transform="rotate(${turn} 60 60)"><circle cx="60" cy="60" r="54" fill="#5557A3"/><circle cx="60" cy="60" r="51" fill="#0E0F2B"/><path d="M9 64A51 51 0 0 0 111 64 51 48 0 0 1 9 64Z" fill="#5557A3" opacity="0"/><circle cx="60" cy="63.5" r="47.5" fill="#1B1C3F"/><circle cx="60" cy="62" r="36" fill="none" stroke="#34366F" stroke-width="3.5"/><path d="M65 38 46 66H58L54 86 76 57H63Z" fill="#34366F" stroke="#34366F" stroke-width="4" stroke-linejoin="round"/></g>`,
  );

/** Leaves out the space above in which the lid springs open. */
const box = (metal: keyof typeof metals) => () =>
  framed({ ...mysteryBox(metals[metal]), x: 24, y: 33, width: 92, height: 88 }, 110, 110, 1);

const flyingTile = (text: string, x: number, y: number, turn: number, size = 40) =>
  `<g transform="translate(${x} ${y}) rotate(${turn}) translate(${-size / 2} ${-size / 2})"><rect y="4" width="${size}" height="${size}" rx="${size * 0.19}" fill="#15123A" opacity=".3"/>${tile(letters(text, size * 0.55, size * 0.55, '#353671'), size)}</g>`;

const stopwatchArt = () =>
  art(
    300,
    210,
    flyingTile('G', 44, 40, -16) +
      flyingTile('U', 254, 36, 14) +
      flyingTile('E', 36, 160, 12, 34) +
      flyingTile('S', 264, 164, -12, 36) +
      put(sticker('high-voltage'), 66, 102, 84, { tilt: -12 }) +
      put(sticker('high-voltage'), 234, 102, 84, { tilt: 12 }) +
      put(sticker('stopwatch'), 150, 106, 176),
  );

const detectiveArt = () =>
  art(
    300,
    210,
    flyingTile('W', 44, 70, -14) +
      flyingTile('H', 62, 158, 10, 34) +
      flyingTile('Y', 258, 150, 14) +
      put(sticker('thought-balloon'), 222, 50, 96) +
      put(letters('?', 26, 34, '#6236FF'), 222, 42, 26) +
      put(sticker('detective'), 142, 122, 166),
  );

const paper = (x: number, y: number, width: number, height: number, body: string) =>
  `<g transform="translate(${x} ${y})"><rect y="8" width="${width}" height="${height}" rx="14" fill="#15123A" opacity=".32"/><rect y="5" width="${width}" height="${height}" rx="14" fill="#AFB7EB"/><rect width="${width}" height="${height}" rx="14" fill="#fff"/>${body}</g>`;

export const events = {
  'guess_rush/guess_rush_token': token,
  'guess_rush/empty_bg_1': socket(-12),
  'guess_rush/empty_bg_2': socket(0),
  'guess_rush/empty_bg_3': socket(12),
  'guess_rush/guess_rush_timer': () => framed(sticker('stopwatch'), 240),
  'guess_rush/guessrush_': stopwatchArt,
  'guess_rush/riddleme_': detectiveArt,
  'guess_rush/guess_rush_ftue_img1': () =>
    art(
      260,
      230,
      paper(
        30,
        42,
        200,
        128,
        '<g fill="none" stroke-linecap="round" stroke-linejoin="round"><path stroke="#FF8A1F" stroke-width="9" d="M44 66Q88 14 138 66 88 116 44 66ZM138 66 168 42Q160 66 168 92Z"/><path stroke="#2B2B45" stroke-width="9" d="M70 58v1"/><path stroke="#34AAFF" stroke-width="6" d="M26 36a4 4 0 1 0 .1 0M18 18a3 3 0 1 0 .1 0"/><path stroke="#FFC400" stroke-width="6" d="M96 52Q104 66 96 80M114 56Q119 66 114 76"/></g>',
      ) +
        put(token(), 64, 36, 46, { tilt: -10 }) +
        put(token(), 130, 29, 54) +
        put(token(), 196, 36, 46, { tilt: 10 }) +
        ['F', 'I', 'S', 'H']
          .map(
            (text, index) =>
              `<g transform="translate(${34 + index * 50} 180)">${tile(letters(text, 24, 23, '#333'), 42)}</g>`,
          )
          .join(''),
    ),
  'riddle_me/riddle_me_ftue_img1': () =>
    art(
      260,
      230,
      paper(
        14,
        44,
        232,
        126,
        `<path d="M26 30H118M134 30H206M26 96H92M108 96H170" stroke="#CDD3F5" stroke-width="11" stroke-linecap="round"/>${[0, 1, 2].map((at) => `<rect x="${50 + at * 46}" y="46" width="40" height="34" rx="8" fill="${at < 2 ? '#34AAFF' : '#DDE1FA'}"/>`).join('')}` +
          put(letters('O', 20, 20, '#fff'), 70, 63, 20) +
          put(letters('W', 24, 20, '#fff'), 116, 63, 24),
      ) +
        put(sticker('owl'), 222, 60, 82, { tilt: 8 }) +
        put(token(), 58, 36, 50, { tilt: -10 }) +
        put(token(), 116, 30, 42, { tilt: 6 }) +
        flyingTile('L', 176, 122, 14, 42) +
        ['R', 'E', 'A']
          .map(
            (text, index) =>
              `<g transform="translate(${59 + index * 50} 182)">${tile(letters(text, 24, 23, '#333'), 42)}</g>`,
          )
          .join(''),
    ),
  'guess_rush/guess_rush_ftue_img2': () =>
    art(
      260,
      200,
      put(sticker('stopwatch'), 74, 100, 140, { tilt: -6 }) +
        [3, 2, 1]
          .flatMap((count, row) =>
            Array.from({ length: count }, (_, index) => put(token(), 164 + index * 36, 46 + row * 54, 44)),
          )
          .join(''),
    ),
  'guess_rush/level_info_bg': () =>
    art(
      130,
      28,
      '<path fill="#fff" d="M0 4Q0 0 4 0H127Q131 0 128.5 3L120 14 128.5 25Q131 28 127 28H4Q0 28 0 24Z"/>',
      'stretch',
    ),
  'guess_rush/level_ribbon': () => art(234, 68, ribbon(234, 68, orangeCloth, 0.08), 'stretch'),
  'guess_rush/timer_info_lbl': () =>
    art(
      90,
      28,
      '<rect x="1" y="1" width="88" height="26" rx="13" fill="#1E1F43" stroke="#FF8A1F" stroke-width="2"/>',
      'stretch',
    ),
  'guess_rush/mystery_box_small_1': box('copper'),
  'guess_rush/mystery_box_small_2': box('silver'),
  'guess_rush/mystery_box_small_3': box('gold'),
  'guess_rush/mystery_box_small_4': box('blue'),
  'guess_rush/mystery_box_small_5': box('pearl'),
};
