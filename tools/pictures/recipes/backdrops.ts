import {
  type Art,
  art,
  between,
  clip,
  dice,
  doodles,
  down,
  finished,
  glow,
  lit,
  put,
  rays,
  round,
  sticker,
} from '../kit/kit.ts';

const page = (width: number, height: number, body: string, fit: Art['fit'] = 'fill') =>
  art(width, height, body, fit);
const ground = (width: number, height: number, ...colours: string[]) =>
  `<rect width="${width}" height="${height}" fill="${between(0, 0, 0, height, ...colours)}"/>`;

const own = (name: string, fit: Art['fit']) => () => ({ ...finished(name), fit });

const waves = (width: number) =>
  [
    [150, 0.07],
    [330, 0.06],
    [560, 0.08],
  ]
    .map(
      ([y = 0, opacity]) =>
        `<path fill="#fff" fill-opacity="${opacity}" d="M0 ${y}Q${width * 0.25} ${y - 60} ${width * 0.5} ${y}T${width} ${y}V844H0Z"/>`,
    )
    .join('');

const confettiDots = (width: number, height: number, count: number, seed: number) => {
  const chance = dice(seed);
  return Array.from({ length: count }, () => {
    const x = round(chance() * width);
    const y = round(chance() * height);
    return `<circle cx="${x}" cy="${y}" r="${round(1 + chance() * 2)}"/>`;
  }).join('');
};

function homeCard(colours: [string, string], width: number, height: number, left: boolean, emblems: string) {
  const light = left ? width * 0.5 : width * 0.78;
  return page(
    width,
    height,
    `<rect width="${width}" height="${height}" fill="${lit(...colours)}"/>` +
      rays(light, height * 0.5, width * 0.75, 12, { strength: 0.2, turn: 0.13 }) +
      `<circle cx="${light}" cy="${height * 0.48}" r="${height * 0.62}" fill="${glow(light, height * 0.48, height * 0.62, ['#fff', 0, 0.32], ['#fff', 1, 0])}"/>${emblems}`,
  );
}

const green: [string, string] = ['#1FC25F', '#00571E'];
const purple: [string, string] = ['#8B4BFF', '#3A0C9E'];

const sunburst = (one: string, two: string) => () =>
  page(
    390,
    220,
    `<rect width="390" height="220" fill="${two}"/>${rays(195, 120, 330, 12, { colour: one, strength: 1, start: 0.4 })}<circle cx="195" cy="120" r="180" fill="${glow(195, 120, 180, ['#fff', 0, 0.35], ['#fff', 1, 0])}"/>`,
  );

export const backdrops = {
  background: own('background', 'fill from below'),
  background_flat: own('night-flat', 'fill from below'),
  background_tablet: own('background-tablet', 'fill from below'),
  landing_bg: own('landing', 'fill from below'),
  landing_wide: own('landing-wide', 'fill from below'),
  light_page_bg: () => {
    const marks = finished('page-doodles');
    return page(
      390,
      844,
      `<rect width="390" height="844" fill="#F7F7FF"/>${put(marks, 195, marks.height * (195 / marks.width), 390)}`,
    );
  },
  confetti: own('confetti', 'fill'),
  leaves: own('leaves', 'fill'),
  Group_Bg: () =>
    page(390, 844, ground(390, 844, '#2A2260', '#17183C') + doodles(390, 844, '#CFC6FF', 0.08, { seed: 21 })),
  profile_bg: () => page(390, 844, ground(390, 844, '#7A4BE0', '#4A2FB8') + waves(390)),
  battle_screen_bg: own('battle', 'stretch'),
  overlay_bg_points: () =>
    art(
      390,
      300,
      `<rect width="390" height="300" fill="${down(['#0D0B2E', 0, 0.94], ['#0D0B2E', 0.72, 0.94], ['#0D0B2E', 1, 0])}"/>`,
      'stretch',
    ),
  chat_card_quest_bg: () =>
    page(
      300,
      140,
      `<rect width="300" height="140" fill="${lit('#8B5BFF', '#4A1FC4')}"/>${rays(150, 70, 190, 12, { strength: 0.34 })}`,
    ),
  chat_card_race_bg: () =>
    page(
      300,
      140,
      `<rect width="300" height="140" fill="${lit('#FFB340', '#F2661B')}"/>${chequers(300, 140, 20, 0.1)}`,
    ),
  guessrush_home_ban: () =>
    homeCard(
      green,
      348,
      174,
      false,
      put(sticker('high-voltage'), 226, 42, 46, { tilt: -14 }) +
        put(sticker('stopwatch'), 272, 92, 120, { tilt: 8 }) +
        put(sticker('high-voltage'), 326, 142, 40, { tilt: 14 }),
    ),
  riddle_home_ban: () =>
    homeCard(
      purple,
      348,
      174,
      false,
      put(sticker('thought-balloon'), 306, 42, 70) + put(sticker('detective'), 264, 104, 126, { tilt: -4 }),
    ),
  guess_rush_ipad: () =>
    homeCard(
      green,
      560,
      174,
      true,
      put(sticker('stopwatch'), 82, 106, 108, { tilt: -10 }) +
        put(sticker('high-voltage'), 478, 106, 108, { tilt: 10 }),
    ),
  riddle_me_this_ipad: () =>
    homeCard(
      purple,
      560,
      174,
      true,
      put(sticker('detective'), 82, 106, 112) + put(sticker('thought-balloon'), 478, 100, 100),
    ),
  'guess_rush/popup_rise_blue_bg': sunburst('#4F7BFF', '#2D55E0'),
  'guess_rush/popup_rise_green_bg': sunburst('#2FC46B', '#12A150'),
  artist_img: () => ({ ...finished('artist'), fit: 'fill from below' as const }),

  // groups
  'groups/group_lobby_bg_img': () =>
    page(
      390,
      422,
      `<rect width="390" height="422" fill="${down(['#6A3DE8', 0], ['#6A3DE8', 0.35, 0.9], ['#6A3DE8', 1, 0])}"/>${doodles(390, 300, '#fff', 0.1, { seed: 11 })}`,
    ),
  'groups/leaderboard_bg': () =>
    page(
      390,
      422,
      ground(390, 422, '#1E1E46', '#3B2A86') +
        `<path d="M20-10H70L330 422H210Z" fill="${down(['#B9A2FF', 0, 0.5], ['#B9A2FF', 1, 0])}"/><path d="M370-10H320L60 422H180Z" fill="${down(['#B9A2FF', 0, 0.5], ['#B9A2FF', 1, 0])}"/>` +
        `<g fill="#FFE98A" fill-opacity=".5">${confettiDots(390, 250, 26, 3)}</g>` +
        clip(
          '<path d="M0 330Q195 296 390 330V422H0Z"/>',
          `<path d="M0 300H390V422H0Z" fill="#2A1F6B"/>${floor()}`,
        ),
      'fill from below',
    ),
  'groups/streakbreak_popup_bg': () =>
    page(
      312,
      191,
      `<rect width="312" height="191" fill="${lit('#D92B50', ['#E4502F', 0.45], '#FF9A3C')}"/>${rays(156, 96, 230, 12, { strength: 0.16 })}` +
        '<path d="M150-4 166 34 142 62 170 102 144 138 164 195H170L152 139 180 102 152 63 176 34 160-4Z" fill="#7C1030" opacity=".6"/>' +
        `<g fill="#FFE14D" opacity=".85">${confettiDots(312, 191, 24, 9)}</g>`,
    ),
  'quest/quest_bg': () =>
    page(
      390,
      422,
      ground(390, 422, '#2A1566', '#170C3D') +
        `<circle cx="195" cy="235" r="230" fill="${glow(195, 235, 230, ['#FFD27A', 0, 0.95], ['#F28A5C', 0.32, 0.6], ['#8B3FD6', 0.68, 0.35], ['#8B3FD6', 1, 0])}"/>` +
        `<path fill="#3A1F80" d="M-10 -10H400V34Q382 34 377 72Q374 77 371 72Q366 34 348 34Q327 34 322 75Q319 80 316 75Q310 34 290 34Q274 34 269 90Q267 95 264 90Q260 34 244 34Q217 34 209 114Q205 119 201 114Q193 34 166 34Q141 34 134 79Q130 84 127 79Q120 34 94 34Q72 34 66 83Q63 88 60 83Q53 34 31 34Q14 34 9 73Q6 78 4 73Q-1 34 -19 34Z"/><path fill="#24104F" d="M-10 -10H400V14Q387 14 384 69Q382 74 380 69Q376 14 364 14Q345 14 340 65Q337 70 335 65Q329 14 311 14Q293 14 287 42Q285 47 282 42Q277 14 259 14Q245 14 241 58Q239 63 237 58Q234 14 220 14Q202 14 197 67Q195 72 192 67Q187 14 170 14Q151 14 146 38Q143 43 140 38Q135 14 116 14Q99 14 95 60Q92 65 90 60Q85 14 69 14Q54 14 49 41Q47 46 45 41Q40 14 25 14Q10 14 5 38Q3 43 1 38Q-3 14 -18 14Z"/>` +
        '<path fill="#4B2A9C" d="M0 330Q90 300 195 318T390 326V422H0Z"/><path fill="#34196F" d="M0 372Q100 344 200 360T390 366V422H0Z"/>' +
        put(sticker('gem-stone'), 43, 360, 48, { tilt: -14 }) +
        put(sticker('gem-stone'), 92, 388, 34, { tilt: 10 }) +
        put(sticker('gem-stone'), 347, 358, 46, { tilt: 14 }) +
        put(sticker('gem-stone'), 300, 390, 32, { tilt: -8 }),
      'fill from below',
    ),
  'quest/reward_overlay_base': () =>
    page(
      390,
      410,
      `<path d="M-60 410V260Q-60 190 195 190T450 260V410Z" fill="${down(['#7A4BE0', 0], ['#45289E', 0.5], ['#1E1E46', 1, 0])}"/><path d="M-60 262Q-60 192 195 192T450 262" fill="none" stroke="#C9B2FF" stroke-width="5"/><ellipse cx="195" cy="236" rx="150" ry="30" fill="#B79CFF" opacity=".35"/>`,
      'stretch',
    ),
};

function chequers(width: number, height: number, size: number, opacity: number): string {
  let d = '';
  for (let row = 0; row * size < height; row++)
    for (let column = row % 2; column * size < width; column += 2)
      d += `M${column * size} ${row * size}h${size}v${size}h-${size}Z`;
  return `<path d="${d}" fill="#fff" fill-opacity="${opacity}"/>`;
}

/** Chequers that run towards the horizon. */
function floor(): string {
  const horizon = 292;
  const rows = [300, 312, 328, 350, 380, 424];
  let d = '';
  const at = (column: number, y: number) => round(195 + (column * 26 * (y - horizon)) / 40);
  rows.slice(0, -1).forEach((top, row) => {
    const bottom = rows[row + 1]!;
    for (let column = -30 + (row % 2); column < 30; column += 2) {
      if (at(column + 1, bottom) < 0 || at(column, bottom) > 390) continue;
      d += `M${at(column, top)} ${top}L${at(column + 1, top)} ${top} ${at(column + 1, bottom)} ${bottom} ${at(column, bottom)} ${bottom}Z`;
    }
  });
  return `<path d="${d}" fill="#7A5BE0" fill-opacity=".4"/>`;
}
