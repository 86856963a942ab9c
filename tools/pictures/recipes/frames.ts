import type { SequenceName } from '../../../src/ui/pictures/pictureSets.ts';
import {
  type Art,
  art,
  between,
  canvas,
  define,
  dice,
  down,
  finished,
  glow,
  lit,
  put,
  rays,
  round,
  sparkle,
  sticker,
} from '../kit/kit.ts';
import { metals, mysteryBox } from './treasure.ts';

/** Draws one frame. `time` runs from 0 at the first to 1 at the last. */
export type Film = (time: number, index: number, count: number) => Art;

const paints = ['#FF4B55', '#FF9803', '#FFC72E', '#3CD070', '#34AAFF', '#A06BFF'];

const easeOut = (time: number) => 1 - (1 - time) ** 3;
const within = (time: number, from: number, to: number) =>
  Math.min(1, Math.max(0, (time - from) / (to - from)));
/** Easing that goes past its end value, then settles there. */
const overshoot = (time: number) => {
  const back = time - 1;
  return 1 + 2.7 * back ** 3 + 1.7 * back ** 2;
};

const inkBurst: Film = (time) => {
  const away = easeOut(Math.max(0.06, time));
  const fade = 1 - within(time, 0.6, 1);
  const drops = paints.map((colour, index) => {
    const angle = (index * Math.PI) / 3 + 0.4;
    const x = 100 + Math.cos(angle) * away * 62;
    const y = 100 + Math.sin(angle) * away * 62;
    const size = 10 + 14 * Math.sin(Math.min(1, time * 1.3 + 0.15) * Math.PI * 0.72);
    const splash = Array.from({ length: 5 }, (_, part) => {
      const turn = angle + (part - 2) * 0.55;
      const reach = size * 0.7 + within(time, 0.25, 1) * 16;
      return `<circle cx="${round(x + Math.cos(turn) * reach)}" cy="${round(y + Math.sin(turn) * reach)}" r="${round(size * (0.5 - Math.abs(part - 2) * 0.1))}"/>`;
    }).join('');
    const tail = `<path d="M${round(x - Math.cos(angle) * (size + 16 * (1 - time)))} ${round(y - Math.sin(angle) * (size + 16 * (1 - time)))}L${round(x)} ${round(y)}" stroke="${colour}" stroke-width="${round(size)}" stroke-linecap="round"/>`;
    return `<g fill="${colour}">${tail}<circle cx="${round(x)}" cy="${round(y)}" r="${round(size)}"/>${splash}<circle cx="${round(x - size * 0.35)}" cy="${round(y - size * 0.35)}" r="${round(size * 0.22)}" fill="#fff" fill-opacity=".8"/></g>`;
  });
  return art(200, 200, `<g opacity="${round(fade)}">${drops.join('')}</g>`);
};

/** The top sheet of the calendar is turned over from its lower right corner, then leaves upwards. */
const pagePeel: Film = (time) => {
  const page = finished('page');
  if (time >= 1) return page;
  const rings = page.body.slice(page.body.lastIndexOf('<g fill="#35308A">'));
  const sheet =
    '<path d="M29 8H151a20 20 0 0 1 20 20V158a20 20 0 0 1-20 20H29a20 20 0 0 1-20-20V28A20 20 0 0 1 29 8Z"';
  // Measured along the diagonal on which the corner moves.
  const slant = 48;
  const fold = 238 - within(time, 0, 0.8) ** 1.2 * 190;
  const curl = 0.62;
  const half = (from: number, width: number) =>
    define(
      `<clipPath id="ID"><rect x="${round(from)}" y="-500" width="${round(width)}" height="1000" transform="rotate(${slant})"/></clipPath>`,
    );
  const turned = `rotate(${slant}) translate(${round(fold)} 0) scale(${-curl} 1) translate(${round(-fold)} 0) rotate(${-slant})`;
  const cos = Math.cos((slant * Math.PI) / 180);
  const sin = Math.sin((slant * Math.PI) / 180);
  const back = between(
    fold * cos,
    fold * sin,
    (fold + 90) * cos,
    (fold + 90) * sin,
    '#AEB6E8',
    ['#FFFFFF', 0.3],
    '#DDE1FA',
  );
  const leave = within(time, 0.6, 1);
  return {
    ...page,
    body:
      `${page.body}<g transform="translate(${round(-leave * 24)} ${round(-leave * 70)}) rotate(${round(-leave * 12)} 20 20)" opacity="${round(1 - within(time, 0.7, 1))}">` +
      `<g clip-path="url(#${half(-600, fold + 600)})">${sheet} fill="${lit('#fff', ['#fff', 0.6], '#E9EBFF')}"/></g>` +
      `<g transform="translate(3 6) ${turned}" opacity=".2"><g clip-path="url(#${half(fold, 600)})">${sheet} fill="#1E1E46"/></g></g>` +
      `<g transform="${turned}"><g clip-path="url(#${half(fold, 600)})">${sheet} fill="${back}"/></g></g></g>${rings}`,
  };
};

const splashShape = /<path fill="#C23EFF" d="([^"]+)"/.exec(finished('splash').body)![1]!;
const splashDrops = [
  [8, 10, 4],
  [173, 9, 5],
  [4, 52, 3],
  [176, 55, 3.5],
] as const;

/** A splash of paint behind a reward. Drawn in one colour, since the app recolours it. */
const rewardSplash: Film = (time) => {
  const wide = time >= 1 ? 1 : Math.min(1.03, Math.max(0.07, overshoot(within(time, 0, 0.75))));
  const high = time >= 1 ? 1 : Math.min(1.04, Math.max(0.16, overshoot(within(time, 0, 0.55))));
  const flung = easeOut(within(time, 0.15, 0.75));
  const drops = splashDrops.map(([x, y, r]) => {
    const at = (to: number, from: number) => round(from + (to - from) * flung);
    return flung > 0 ? `<circle cx="${at(x, 90)}" cy="${at(y, 32)}" r="${round(r * (2 - flung))}"/>` : '';
  });
  const rays = [30, 62, 118, 150].map((x) => {
    const from = within(time, 0.3, 0.6);
    const to = within(time, 0.55, 0.9);
    const lean = (x - 90) / 14;
    const up = (share: number) => `${round(x + lean * share)} ${round(7 - share * 6)}`;
    const low = (share: number) => `${round(x + lean * share)} ${round(57 + share * 6)}`;
    return from > 0 && to < 1 ? `M${up(to)}L${up(from)}M${low(to)}L${low(from)}` : '';
  });
  return art(
    180,
    64,
    `<g fill="#fff"><path d="${splashShape}" transform="translate(90 32) scale(${round(wide * 0.99)} ${round(high * 0.97)}) translate(-90 -32)"/>${drops.join('')}</g>` +
      `<path d="${rays.join('') || 'M0 0'}" stroke="#fff" stroke-width="3.5" stroke-linecap="round"/>`,
  );
};

const tick: Film = (time) => {
  const size = time >= 1 ? 1 : Math.min(1.06, Math.max(0.08, overshoot(within(time, 0, 0.5))));
  const drawn = within(time, 0.42, 0.95);
  const length = 14.6;
  return art(
    70,
    70,
    `<g transform="translate(35 35) scale(${round(size * 2.75)}) translate(-12 -12.1)"><circle cx="12" cy="12.8" r="11" fill="#2E8E10"/><circle cx="12" cy="11.4" r="11" fill="#4FC123"/>${drawn > 0 ? `<path d="M7 12l3.6 3.6L17.2 8" fill="none" stroke="#fff" stroke-width="3.6" stroke-linecap="round" stroke-linejoin="round"${drawn < 1 ? ` stroke-dasharray="${round(length * drawn)} 40"` : ''}/>` : ''}</g>`,
  );
};

/** A ring of sparks and paper strips. The first picture is empty, since the sequence returns to it at the end. */
const celebration: Film = (_, index, count) => {
  if (index === 0) return art(400, 400, '');
  const time = index / count;
  const chance = dice(4);
  const reach = 60 + easeOut(time) * 120;
  const fade = 1 - within(time, 0.65, 1);
  const pieces = Array.from({ length: 30 }, (_part, part) => {
    const angle = (part * Math.PI) / 15 + chance() * 0.15;
    const out = reach * (0.78 + chance() * 0.4);
    const x = round(200 + Math.cos(angle) * out);
    const y = round(200 + Math.sin(angle) * out + time * time * 24);
    const turn = round((angle * 180) / Math.PI + chance() * 80 + time * 240);
    const colour = paints[part % paints.length];
    if (part % 3 === 0)
      return `<path fill="#FFF6B8" d="${sparkle(x, y, 7 + 7 * Math.sin(time * Math.PI))}"/>`;
    return `<rect x="-5" y="-9" width="10" height="18" rx="3" fill="${colour}" transform="translate(${x} ${y}) rotate(${turn})"/>`;
  });
  return art(400, 400, `<g opacity="${round(fade)}">${pieces.join('')}</g>`);
};

const rowOfCanvases: Film = (_, index, count) => {
  const step = 26;
  const shift = (index / count) * step;
  const colours = ['#34AAFF', '#FF5FA8', '#3CD070', '#FFC72E'];
  // A seamless loop with four colours would need four steps, so each canvas changes its colour on the way.
  const sheets = Array.from({ length: 6 }, (_sheet, sheet) => {
    const x = sheet * step - shift - step * 0.5;
    const middle = 1 - Math.min(1, Math.abs(x + 11 - 50) / 50);
    const size = 0.72 + 0.28 * middle;
    return `<g transform="translate(${round(x + 11)} 25) scale(${round(size)}) translate(-11 -13)" opacity="${round(Math.min(1, 0.25 + middle * 1.4))}">${canvas(22, 26)}<path d="M7 15Q9 9 11.5 13T16 11" fill="none" stroke="${colours[0]}" stroke-width="2.4" stroke-linecap="round"/></g>`;
  });
  return art(100, 50, sheets.join(''));
};

const turningLight: Film = (_, index, count) =>
  art(
    351,
    351,
    rays(175.5, 175.5, 175, 16, {
      colour: '#FFF0B8',
      strength: 0.85,
      start: 0.1,
      turn: ((index / count) * Math.PI) / 8,
    }),
  );

const burstStar: Film = (time) => {
  const size = Math.sin(Math.min(1, time * 0.9 + 0.12) * Math.PI) * 28 + 2;
  const fade = 1 - within(time, 0.7, 1);
  const turn = (time * Math.PI) / 4;
  return art(
    64,
    64,
    `<g opacity="${round(fade)}"><circle cx="32" cy="32" r="${round(size)}" fill="${glow(32, 32, size, ['#FFE98A', 0, 0.7], ['#FFE98A', 1, 0])}"/><path d="${sparkle(32, 32, size, turn)}" fill="#FFF6B8"/><path d="${sparkle(32, 32, size * 0.55, turn)}" fill="#fff"/></g>`,
  );
};

const ripples: Film = (time) => {
  const ring = (delay: number) => {
    const age = within(time, delay, delay + 0.75);
    if (age <= 0) return '';
    return `<circle cx="175.5" cy="175.5" r="${round(24 + easeOut(age) * 140)}" fill="none" stroke="#E9E0FF" stroke-width="${round(16 * (1 - age) + 3)}" stroke-opacity="${round(0.85 * (1 - age))}"/>`;
  };
  return art(351, 351, ring(-0.08) + ring(0.22));
};

const box =
  (metal: keyof typeof metals): Film =>
  (time) =>
    mysteryBox(metals[metal], time);

/** The owl hops once, blinks twice and tilts to both sides; it starts and ends at rest. */
const owl: Film = (time) => {
  const hop = Math.sin(within(time, 0.04, 0.3) * Math.PI);
  const tilt =
    Math.sin(within(time, 0.42, 0.66) * Math.PI) * -13 + Math.sin(within(time, 0.66, 0.92) * Math.PI) * 13;
  const blinks = [0.34, 0.93].some((moment) => Math.abs(time - moment) < 0.022);
  const bird = sticker('owl');
  const lids = blinks
    ? '<g fill="#B5714F"><circle cx="11" cy="13" r="4.6"/><circle cx="21" cy="13" r="4.6"/></g><path d="M7.5 14Q11 17 14.5 14M17.5 14Q21 17 24.5 14" fill="none" stroke="#4A2A1C" stroke-width="1.3" stroke-linecap="round"/>'
    : '';
  return art(40, 40, put({ ...bird, body: bird.body + lids }, 20, 22 - hop * 5, 35, { tilt }));
};

/** Bulbs around a guessed drawing. Every other one is lit, and the two pictures alternate. */
const cinemaFrame: Film = (_, index) => {
  const across = 12;
  const along = 13;
  const left = 8;
  const right = 324;
  const top = 8;
  const bottom = 336;
  const share = (from: number, to: number, at: number) => round(from + (to - from) * at);
  const bulbs = [
    ...Array.from({ length: across }, (_, at) => [share(left, right, at / across), top]),
    ...Array.from({ length: along }, (_, at) => [right, share(top, bottom, at / along)]),
    ...Array.from({ length: across }, (_, at) => [share(right, left, at / across), bottom]),
    ...Array.from({ length: along }, (_, at) => [left, share(bottom, top, at / along)]),
  ];
  const bulb = define(
    '<radialGradient id="ID"><stop offset=".3" stop-color="#FFE9A0" stop-opacity=".9"/><stop offset="1" stop-color="#FFD25E" stop-opacity="0"/></radialGradient>',
  );
  const lights = bulbs.map(([x, y], at) =>
    at % 2 === index
      ? `<circle cx="${x}" cy="${y}" r="13" fill="url(#${bulb})"/><circle cx="${x}" cy="${y}" r="4.8" fill="#FFF8D2"/>`
      : `<circle cx="${x}" cy="${y}" r="4.8" fill="#FF9F2E"/>`,
  );
  return art(
    332,
    349,
    `<rect y="5" width="332" height="344" rx="24" fill="#6A0738"/><rect width="332" height="344" rx="24" fill="${down('#FF66AE', ['#C8206F', 0.6], '#9C0F58')}"/><path d="M4 24Q4 2 24 2H308Q328 2 328 24" fill="none" stroke="#fff" stroke-opacity=".5" stroke-width="2"/><rect x="16" y="16" width="300" height="312" rx="12" fill="#fff"/>${lights.join('')}`,
  );
};

export const films: Record<SequenceName, Film> = {
  cinema_frame_: cinemaFrame,
  ink_celebration_: inkBurst,
  pagepeel_: pagePeel,
  reward_bg_frame_: rewardSplash,
  tick_frame_: tick,
  'groups/buy_canvas/new_canvas_cele_': celebration,
  'groups/canvas_anim_': rowOfCanvases,
  'groups/group_light_spin_': turningLight,
  'groups/group_star_': burstStar,
  'groups/ripple_effect_img_': ripples,
  'guess_rush/mystery_box_1_': box('copper'),
  'guess_rush/mystery_box_2_': box('silver'),
  'guess_rush/mystery_box_3_': box('gold'),
  'guess_rush/mystery_box_4_': box('blue'),
  'guess_rush/mystery_box_5_': box('pearl'),
  'inspiration/owl_idle_animation/insp_owl_idle_': owl,
};
