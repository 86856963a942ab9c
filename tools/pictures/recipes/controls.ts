import { plain, sticker } from '../kit/emoji.ts';
import { letters } from '../kit/lettering.ts';
import { line } from '../kit/line.ts';
import { type Candy, cherry, disc, indigo, plate, sky, slate } from '../kit/shapes.ts';
import { type Art, art, down, finished, framed, lit, put } from '../kit/svg.ts';

const icon = (name: string, colour = '#fff', thickness = 3) => line(name, colour, { thickness });

/** Adds a dark shadow below white icons, for buttons that lie on pictures. */
const soled = (piece: Art, size = 24): Art =>
  art(
    size,
    size,
    `<g opacity=".4">${put({ ...piece, body: piece.body.replace(/#fff/g, '#12103A') }, size / 2, size / 2 + size * 0.06, size * 0.9)}</g>` +
      put(piece, size / 2, size / 2, size * 0.9),
  );

const wash: Candy = { light: '#FFC83D', face: '#E0338C', edge: '#8A2BC9' };
const sunset = () => lit('#FFCF4A', ['#FF5C6C', 0.45], ['#D336B0', 0.7], '#7B3FF2');

const brandDisc = (candy: Candy, mark: Art) => disc(46, candy, mark, { rim: 2.5, share: 0.5 });
const square = (face: string, edge: string, mark: Art) =>
  art(60, 60, `${plate(60, 60, face, edge, { radius: 14, depth: 3 })}${put(mark, 30, 28.5, 34)}`, 'stretch');

const socialF = () =>
  art(
    24,
    24,
    '<path fill="#fff" d="M13.9 22V13.4h3l.6-3.7h-3.6V7.6q0-1.9 2-1.9h1.7V2.5q-1.4-.3-2.9-.3-4.6 0-4.6 4.7v2.8H6.9v3.7h3.2V22Z"/>',
  );
const bird = () => line('twitter', '#fff', { thickness: 1.6, fill: '#fff' });
const lens = () => line('instagram', '#fff', { thickness: 2.3 });

/** Two people, filled so that they can be recognised at the size of text. */
const people = (colour: string) =>
  art(
    24,
    24,
    `<g fill="${colour}"><circle cx="8.8" cy="7.6" r="4.3"/><path d="M1 19.6Q1 13.4 8.8 13.4T16.6 19.6Q16.6 20.8 15.4 20.8H2.2Q1 20.8 1 19.6Z"/><path d="M15 3.7a4 4 0 1 1 0 7.8Q16.2 9.7 16.2 7.6T15 3.7ZM18.9 20.8Q19.4 15.7 16.4 13Q23 13.2 23 19.6 23 20.8 21.8 20.8Z"/></g>`,
  );

const xMark = () => finished('close');
const tickDisc = () => finished('tick');
const plusDisc = () => finished('plus');

const blob =
  'M17 1.5C24 .8 31.5 4.5 32.6 12 33.7 19 32.5 27 26 31 19 35 9 33.5 4.5 28 .5 23 .8 14 3.5 8.5 6 3.8 11 2 17 1.5Z';

export const controls = {
  add_color_cta: () =>
    art(
      38,
      38,
      `<circle cx="19" cy="20.5" r="17" fill="#15123A" opacity=".4"/>${[
        '#FF4B55',
        '#FF9803',
        '#FFC72E',
        '#3CE179',
        '#34AAFF',
        '#6C7BFF',
        '#A06BFF',
        '#FF5FA8',
      ]
        .map((colour, index) => {
          const at = (angle: number, r: number) =>
            `${(19 + Math.sin(angle) * r).toFixed(2)} ${(19 - Math.cos(angle) * r).toFixed(2)}`;
          const from = (index * Math.PI) / 4;
          return `<path fill="${colour}" d="M19 19L${at(from - 0.02, 17)}A17 17 0 0 1 ${at(from + Math.PI / 4 + 0.02, 17)}Z"/>`;
        })
        .join(
          '',
        )}<circle cx="19" cy="19" r="11.5" fill="#44468C"/>${put(icon('plus', '#fff', 4), 19, 19, 19)}`,
    ),
  apple_logo: () => framed(line('apple', '#111', { thickness: 1.5, fill: '#111' }), 44),
  back_button: () => ({ ...finished('back'), y: 5, height: 32 }),
  btn_popup_close: () => disc(36, slate, xMark(), { share: 0.44 }),
  btn_popup_settings: () => disc(36, slate, icon('settings', '#fff', 2.6), { share: 0.6 }),
  camera_icn: () => disc(60, sky, icon('camera', '#fff', 2.6), { rim: 3.5, share: 0.52 }),
  card_comment_icon: () => soled(icon('message-circle', '#fff', 2.8)),
  card_like_icon: () => soled(icon('heart', '#fff', 2.8)),
  card_like_filled_icon: () => framed(plain('red-heart'), 28),
  chat_sent_icn: () => disc(40, sky, icon('send', '#fff', 2.7), { share: 0.52 }),
  chat_with: () => disc(28, sky, plain('speech-balloon'), { rim: 2, share: 0.58 }),
  coin_plus: () => plusDisc(),
  color_palette: () => framed(sticker('artist-palette'), 44),
  color_swatch: () =>
    art(
      34,
      34,
      `<path d="${blob}" fill="${lit('#fff', ['#fff', 0.45], '#D4D6E2')}"/><path d="M7.5 14Q9 8.5 14 6.8" fill="none" stroke="#fff" stroke-width="3" stroke-linecap="round"/>`,
      'stretch',
    ),
  create_but_plus: () => framed(icon('plus', '#fff', 4.5), 22),
  discord_icn: () => brandDisc(indigo, icon('messages-square', '#fff', 2.4)),
  download_img_icn_stretch: () => square(down('#5DBDFF', '#34AAFF'), '#2479CE', icon('download')),
  edit_icn: () => framed(finished('edit'), 24),
  edit_profile_icn: () => framed(icon('square-pen', '#fff', 2.8), 18),
  eraser_icn: () => framed(finished('eraser'), 44),
  facebook_icn: () => brandDisc({ light: '#4C9BFF', face: '#1877F2', edge: '#0F55B5' }, socialF()),
  facebook_icn_stretch: () => square(down('#4C9BFF', '#1877F2'), '#0F55B5', socialF()),
  facebook_logo: () => framed(socialF(), 44),
  fast_frwd_btn: () =>
    art(
      82,
      46,
      plate(82, 46, down('#5DBDFF', '#34AAFF'), '#2479CE', { depth: 3 }) +
        put(finished('forward'), 41, 21.5, 28),
    ),
  game_over_tick: tickDisc,
  tick_icn: tickDisc,
  tick_img: () => framed(icon('check', '#fff', 4.2), 44, 44, 8),
  guess_close_btn: () => disc(40, slate, xMark(), { share: 0.44 }),
  guess_fastfrwrd_btn: () => disc(40, slate, finished('forward'), { share: 0.5 }),
  instagram_icn: () =>
    art(
      46,
      46,
      `<circle cx="23" cy="24" r="22" fill="#fff"/><circle cx="23" cy="24" r="19.5" fill="#5E2BB8"/><circle cx="23" cy="22" r="19.5" fill="${sunset()}"/>${put(lens(), 23, 22, 24)}`,
    ),
  instagram_icn_stretch: () => square(sunset(), wash.edge, lens()),
  loading_img: () => framed(finished('spinner'), 30),
  newhome_ban_player_img: () => finished('player'),
  pencil_icn: () => framed(sticker('pencil'), 44),
  playback_icn: () => disc(60, sky, icon('rotate-ccw', '#fff', 3), { rim: 3.5, share: 0.5 }),
  profile_fb_icn: () =>
    disc(22, { light: '#4C9BFF', face: '#1877F2', edge: '#0F55B5' }, socialF(), { rim: 2, share: 0.56 }),
  profile_level_circle: () => disc(40, cherry, undefined, { rim: 3 }),
  return_icn: () => finished('recall'),
  shuffle_icn: () => finished('shuffle'),
  settings_icn: () => soled(icon('settings', '#fff', 2.7), 32),
  trash: () => framed(sticker('wastebasket'), 44),
  twitter_icn: () => brandDisc({ light: '#5CC0FF', face: '#1D9BF0', edge: '#1272B5' }, bird()),
  undo: () => framed(finished('undo'), 44),
  word_refresh_icn: () => finished('refresh'),
  popup_nointernet: () => disc(80, sky, icon('wifi-off', '#fff', 2.9), { share: 0.56 }),
  home_chat_icn: () =>
    art(
      21,
      21,
      `<path d="M6 1.5H15Q20 1.5 20 6.5V11.5Q20 16.5 15 16.5H9Q6.5 19.8 4 19.8 3 19.7 3.5 18.5L4 16.2Q1 15.2 1 11.5V6.5Q1 1.5 6 1.5Z" fill="${down('#FF5C7C', '#E8385A')}" stroke="#fff" stroke-width="1.6" stroke-linejoin="round" paint-order="stroke"/>`,
    ),

  empty_tile: () =>
    art(
      47,
      47,
      `<rect x=".75" y=".75" width="45.5" height="45.5" rx="8" fill="#5557A3"/><rect x="2" y="2" width="43" height="43" rx="7" fill="#12122F"/><path d="M2 12Q2 5 9 5H38Q45 5 45 12V38Q45 45 38 45H9Q2 45 2 38Z" fill="#1B1C3F"/>`,
    ),

  // marks on canvases, friends and lists of the groups
  'groups/chat_expired_img': () => framed(line('alarm-clock', '#FF8A1F', { thickness: 2.8 }), 36),
  'groups/chat_noguess_img': () => disc(36, cherry, xMark(), { share: 0.44 }),
  'groups/group_add_tick_icn': () => framed(icon('check', '#fff', 5), 12),
  'groups/group_addstate_icn': () => framed(icon('plus', '#fff', 4.5), 18),
  'groups/group_chat_icn': () => finished('chat'),
  'groups/group_drawstate_icn': () => framed(icon('pencil', '#fff', 3), 18),
  'groups/group_guessstate_icn': () => framed(icon('search', '#fff', 3.6), 18),
  'groups/group_sentstate_icn': () => framed(icon('send', '#fff', 3), 18),
  'groups/group_waitstate_icn': () => framed(icon('hourglass', '#fff', 3), 18),
  'groups/group_home_icn': () => framed(people('#fff'), 20),
  'groups/group_home2_icn': () =>
    art(
      50,
      37,
      plate(50, 37, down('#8E6BFF', '#6236FF'), '#4320C0', { radius: 18, depth: 2.5 }) +
        put(people('#fff'), 25, 17.3, 25),
    ),
  'groups/group_lock_icn': () =>
    art(
      22,
      22,
      '<path d="M6.5 10V7a4.5 4.5 0 0 1 9 0v3" fill="none" stroke="#fff" stroke-width="2.8" stroke-linecap="round"/><rect x="3" y="9" width="16" height="11.5" rx="3.5" fill="#fff"/>',
    ),
  'groups/group_nofriends_icn': () => framed(line('user-round-x', '#B9A8F0', { thickness: 2.8 }), 32),
  'groups/group_private_icn': () => framed(people('#6236FF'), 24),
  'groups/group_public_icn': () => framed(line('globe', '#34AAFF', { thickness: 2.6 }), 24),
  'groups/group_share_icn': () => framed(finished('share'), 24),
  'groups/share_but_icn': () => framed(finished('share'), 30),
  'groups/invite_plus_icn': () =>
    disc(16, { light: '#C3B3FF', face: '#9D87F5', edge: '#6F57CF' }, icon('plus', '#fff', 4.5), {
      share: 0.72,
    }),
  'groups/spotlight_add_but_icn': () => framed(finished('spotlight-add'), 40),
  'groups/spotlight_added_but_icn': () => spotlightAdded(),
  'groups/spotlight_delete_icn': () => soled(icon('trash', '#fff', 2.8), 32),
  'groups/spotlight_views_icn': () => framed(line('eye', '#353671', { thickness: 2.8 }), 24),
  'groups/new_lbl': () => framed(finished('new-label'), 37, 14),
  'guess_rush/bot_bar_indicator': () => disc(15, cherry, undefined, { rim: 2 }),

  // tracing
  'inspiration/insprtn_close_icn': () => framed(xMark(), 24, 24, 2),
  'inspiration/insprtn_edit_mode_icn': () => framed(icon('scaling', '#fff', 2.8), 24),
  'inspiration/insprtn_preview_icn': () => framed(icon('eye', '#fff', 2.8), 24),
  'inspiration/insprtn_tracing_icn': () => framed(icon('pen-line', '#fff', 2.8), 24),

  buy_label: () => pill('BUY', 19, 11, '#34AAFF', '#2479CE'),
  word_pack_newlabel: () => finished('new'),
};

export function pill(text: string, width: number, height: number, face: string, edge: string): Art {
  const depth = height * 0.09;
  return art(
    width,
    height,
    `<rect y="${depth}" width="${width}" height="${height - depth}" rx="${height / 2 - depth}" fill="${edge}"/><rect width="${width}" height="${height - depth}" rx="${height / 2 - depth}" fill="${face}"/>${put(letters(text, width * 0.7, height * 0.56, '#fff', { spacing: 0.05 }), width / 2, (height - depth) / 2, width * 0.7)}`,
  );
}

function spotlightAdded(): Art {
  const lamp = finished('spotlight-add');
  // The lamp of the other state, with a tick that covers its plus.
  return art(40, 40, put(lamp, 20, 20, 40) + put(finished('tick'), 29.5, 29.5, 20));
}
