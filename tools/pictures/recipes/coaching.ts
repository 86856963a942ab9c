import { plain, sticker } from '../kit/emoji.ts';
import { art, clip, cutShape, down, finished, framed, glow, lit, put } from '../kit/kit.ts';
import { letters } from '../kit/lettering.ts';
import { group, rays, tile } from '../kit/shapes.ts';
import { badge } from './badges.ts';

const pointer = () =>
  cutShape(
    32,
    32,
    'M12 4H20Q22 4 22 6V15H26.5Q29.5 15 27.5 17.5L17.5 28.5Q16 30 14.5 28.5L4.5 17.5Q2.5 15 5.5 15H10V6Q10 4 12 4Z',
    `<path d="M12 4H20Q22 4 22 6V15H26.5Q29.5 15 27.5 17.5L17.5 28.5Q16 30 14.5 28.5L4.5 17.5Q2.5 15 5.5 15H10V6Q10 4 12 4Z" fill="${down('#FFE873', '#FFB21E')}"/><path d="M13.5 7.5V14" stroke="#fff" stroke-opacity=".7" stroke-width="2.5" stroke-linecap="round"/>`,
  );

/** The violet card of the tutorial's first pages, with faint rays. */
function violetCard(width: number, height: number, cx: number, cy: number, body: string) {
  const r = 25;
  const inner = `<rect width="${width}" height="${height - 4}" rx="${r}"/>`;
  return art(
    width,
    height,
    `<rect y="4" width="${width}" height="${height - 4}" rx="${r}" fill="#2F1A9C"/><rect width="${width}" height="${height - 4}" rx="${r}" fill="#C79BFF"/>` +
      `<path d="M0 ${r + 2}Q0 2 ${r} 2H${width - r}Q${width} 2 ${width} ${r + 2}V${height - 4 - r}Q${width} ${height - 4} ${width - r} ${height - 4}H${r}Q0 ${height - 4} 0 ${height - 4 - r}Z" fill="${lit('#A04BFF', '#4A2BD6')}"/>` +
      clip(inner, rays(cx, cy, width * 0.95, 10, { strength: 0.26, turn: 0.2 })) +
      body,
  );
}

const catDrawing =
  '<g fill="none" stroke-linecap="round" stroke-linejoin="round"><path stroke="#FF9803" stroke-width="10" d="M96 84L97 98M110 82V102M124 84L123 98"/><path stroke="#FFC9DF" stroke-width="14" d="M74 136h2M143 136h2"/><path stroke="#34AAFF" stroke-width="7.5" d="M61 112L58 57 88 78Q110 72 132 78L161 57 159 112C163 152 136 168 110 168 84 168 57 152 61 112"/><g stroke="#2B2B45"><path stroke-width="11" d="M87 115v3M133 115v3"/><path stroke-width="6" d="M98 141Q104 148 110 141 116 148 122 141"/></g><path stroke="#FF5FA8" stroke-width="8" d="M108 132h4"/><path stroke="#34AAFF" stroke-width="6" d="M36 121L62 126M38 147L62 143M158 126L178 122"/></g>';

export const coaching = {
  ftue_arrow: () => framed(pointer(), 32),
  'groups/group_ftue_arrow': () => framed(pointer(), 40),
  ftue_badge: () => badge('#FFD95A', '#F59A12', '#B4610A', '#7A3E05', sticker('pencil'), { size: 42 }),
  ftue_globe_graphic: () =>
    group(
      250,
      250,
      [sticker('globe-showing-europe-africa'), 125, 130, 170],
      [sticker('star-struck'), 46, 66, 74, { tilt: -12 }],
      [sticker('smiling-face-with-sunglasses'), 206, 78, 74, { tilt: 10 }],
      [sticker('winking-face'), 178, 210, 70, { tilt: 8 }],
    ),
  ftue_globe_pulsate_ring: () =>
    art(
      250,
      250,
      `<circle cx="125" cy="125" r="123" fill="${glow(125, 125, 123, ['#34AAFF', 0.82, 0], ['#34AAFF', 0.9, 0.85], ['#34AAFF', 0.93, 0.85], ['#34AAFF', 1, 0])}"/>`,
    ),
  ftue_graphic: () => {
    const pencilo = finished('pencilo');
    const placed = (text: string) =>
      tile(letters(text, 26, 24, '#fff'), 42)
        .replace('#AFB7EB', '#2479CE')
        .replace('fill="#fff"/>', 'fill="#34AAFF"/>');
    const arriving = (text: string) => tile(letters(text, 26, 24, '#333'), 42);
    return violetCard(
      306,
      366,
      128,
      128,
      `<g transform="translate(7 2)"><g transform="rotate(-4 122 116)"><rect x="24" y="30" width="196" height="172" rx="16" fill="#2A1470" opacity=".38"/><rect x="24" y="24" width="196" height="172" rx="16" fill="#AFB7EB"/><rect x="24" y="24" width="196" height="168" rx="16" fill="#fff"/>${catDrawing}</g>` +
        `<path d="M160 132Q176 131 190 138" fill="none" stroke="#34AAFF" stroke-width="6" stroke-linecap="round"/>${put(pencilo, 216, 80, 122, { tilt: 24 })}` +
        `${put(sticker('magnifying-glass-tilted-left'), 48, 186, 74, { mirrored: true })}` +
        `<g transform="translate(90 216)">${placed('C')}</g><g transform="translate(139 216)">${placed('A')}</g>` +
        `<g transform="translate(191 211) rotate(9 21 21)">${arriving('T')}</g></g>`,
    );
  },
  ftue_skip_graphic: () =>
    violetCard(316, 366, 158, 130, put(finished('pencilo'), 160, 128, 190, { tilt: -6 })),
  ftue_hand: () => {
    // the fingertip lies where the turned hand meets the picture's upper left corner
    const hand = sticker('backhand-index-pointing-up');
    return { ...art(48, 50, put(hand, 19.5 + 4, 24, 42)), x: 0, y: 0 };
  },
  ftue_pencilo_avatar: () => finished('pencilo-avatar'),
  ftue_reward_spin_light: () => art(390, 390, rays(195, 195, 195, 12, { strength: 0.75, start: 0.12 })),
  ftue_reward_star_blue: () => framed(finished('star-blue'), 49),
  ftue_reward_star_purple: () => framed(finished('star-violet'), 49),
  ink_ftue_graphic: () => {
    const drops = [
      ['#FF4B55', 34, 62, -38],
      ['#FF9803', 60, 28, -20],
      ['#FFC72E', 98, 12, -4],
      ['#3CD070', 140, 14, 8],
      ['#34AAFF', 178, 32, 22],
      ['#A06BFF', 204, 64, 38],
    ] as const;
    return art(
      240,
      220,
      drops.map(([colour, x, y, turn]) => put(drop(colour), x, y + 8, 30, { tilt: turn })).join('') +
        put(sticker('artist-palette'), 120, 142, 156),
    );
  },
  board: () => framed(finished('easel'), 92, 111),
  pencil_graphic: () =>
    art(
      76,
      53,
      `<g fill="none" stroke-width="5" stroke-linecap="round" stroke-linejoin="round"><path stroke="#FF5FA8" d="M6 46Q13 33 18 42T30 40"/><path stroke="#34AAFF" d="M30 40Q35 34 38 40"/><path stroke="#FFC72E" d="M5 34Q9 27 13 31"/></g>${put(sticker('pencil'), 50, 24, 48)}`,
    ),

  // the groups' guides
  'groups/group_ftue_draw': () =>
    group(
      140,
      140,
      [sticker('smiling-face-with-smiling-eyes'), 62, 62, 116],
      [sticker('pencil'), 104, 102, 68, { tilt: 8 }],
    ),
  'groups/group_ftue_guess': () =>
    group(
      140,
      140,
      [sticker('thinking-face'), 62, 62, 116],
      [sticker('magnifying-glass-tilted-left'), 104, 100, 70, { tilt: -6 }],
    ),
  'groups/group_ftue_wait': () =>
    group(
      140,
      140,
      [sticker('hushed-face'), 62, 62, 116],
      [sticker('hourglass-not-done'), 106, 102, 64, { tilt: 10 }],
    ),
  'groups/group_ftue_welcome': () =>
    group(
      140,
      140,
      [sticker('smiling-face-with-smiling-eyes'), 62, 66, 116],
      [sticker('waving-hand'), 108, 92, 62, { tilt: 6 }],
    ),
  'groups/group_ftue_ribbon': () =>
    art(
      230,
      60,
      '<path fill="#FFF3B0" d="M9 17Q60 6 118 9T220 8Q229 9 224 16 230 22 222 27 228 35 219 41 224 49 212 51 150 46 96 52 50 56 13 53 4 52 10 44 1 38 8 31 2 23 9 17Z"/><path fill="none" stroke="#FFE46B" stroke-opacity=".7" stroke-width="3" stroke-linecap="round" d="M22 23Q90 14 205 17M18 44Q100 38 200 42"/>',
      'stretch',
    ),
  'groups/group_ftue_trophy': () =>
    group(60, 60, [sticker('trophy'), 27, 27, 52], [sticker('gem-stone'), 45, 44, 29]),
  share_draw_icn: () => framed(plain('pencil'), 18),
  share_word_icn: () => framed(plain('input-latin-uppercase'), 18),
};

function drop(colour: string) {
  const shape = 'M12 1.5Q21 12 21 19A9 9 0 0 1 3 19Q3 12 12 1.5Z';
  return cutShape(
    24,
    30,
    shape,
    `<path d="${shape}" fill="${colour}"/><path d="M7.5 19Q7.8 15 10 12" fill="none" stroke="#fff" stroke-opacity=".75" stroke-width="2.5" stroke-linecap="round"/>`,
  );
}
