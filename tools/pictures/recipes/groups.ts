import {
  art,
  canvas,
  disc,
  down,
  finished,
  framed,
  glow,
  group,
  leaf,
  letters,
  line,
  lit,
  pinkCloth,
  plain,
  put,
  recoloured,
  ribbon,
  sticker,
} from '../kit/kit.ts';
import { chest, metals, openChest, rankShield } from './treasure.ts';

const bigCanvas = (width: number, height: number) => art(width, height, canvas(width, height));

const podium = (width: number, height: number, light: string, face: string, shade: string) => () => {
  const top = 18;
  return art(
    width,
    height,
    `<path d="M12 0H${width - 12}L${width} ${top}H0Z" fill="${light}"/><path d="M0 ${top}H${width}V${height}H0Z" fill="${down(face, shade)}"/><path d="M0 ${top}H${width}V${top + 5}H0Z" fill="#fff" fill-opacity=".45"/><path d="M0 ${top}H9V${height}H0Z" fill="#fff" fill-opacity=".22"/>`,
    'stretch',
  );
};

const silver = recoloured({ to: 228, strength: 0.32, brightness: 1.22 }, { to: 235, strength: 0.7 });
const copper = recoloured({ hue: -14, strength: 0.72, brightness: 0.86 });

const easelScene = () =>
  `<g transform="rotate(-3 125 100)"><rect x="48" y="24" width="154" height="128" rx="14" fill="#15123A" opacity=".32" transform="translate(0 6)"/><rect x="48" y="26" width="154" height="128" rx="14" fill="#AFB7EB"/><rect x="48" y="20" width="154" height="128" rx="14" fill="#fff"/>` +
  '<g fill="none" stroke-linecap="round" stroke-linejoin="round"><path stroke="#FFC400" stroke-width="9" d="M78 46a10 10 0 1 0 .1 0"/><path stroke="#3CD070" stroke-width="9" d="M66 122Q98 96 126 116T184 112"/><path stroke="#FF4B55" stroke-width="8" d="M116 98V70H150V96M108 74 133 50 158 74"/><path stroke="#34AAFF" stroke-width="7" d="M172 58Q180 50 188 57"/></g></g>';

const sunglasses = () => sticker('smiling-face-with-sunglasses');
const starry = () => sticker('star-struck');
const wink = () => sticker('winking-face');

export const groups = {
  'groups/3.0x/group_unlock_img_1': () =>
    art(
      250,
      210,
      easelScene() +
        put(sunglasses(), 36, 96, 66, { tilt: -8 }) +
        put(wink(), 216, 90, 62, { tilt: 8 }) +
        put(starry(), 74, 168, 74) +
        put(sticker('pencil'), 176, 158, 78, { tilt: -6 }),
    ),
  'groups/3.0x/group_unlock_img_2': () =>
    art(
      250,
      210,
      put(sticker('chequered-flag'), 178, 52, 90, { tilt: 10 }) +
        put(sticker('chequered-flag'), 72, 52, 90, { tilt: -10, mirrored: true }) +
        `<g><path d="M10 156H90V206H10Z" fill="${down('#E8EDFF', '#B4C0E6')}"/><path d="M160 168H240V206H160Z" fill="${down('#F0AE7C', '#CC7A40')}"/><path d="M84 126H166V206H84Z" fill="${down('#FFE27A', '#FFB01E')}"/><path d="M84 126H166V133H84ZM10 156H84V162H10ZM166 168H240V174H166Z" fill="#fff" fill-opacity=".55"/></g>` +
        put(letters('1', 20, 30, '#fff', { edge: '#C07C05', thickness: 3 }), 125, 168, 20) +
        put(letters('2', 18, 24, '#fff', { edge: '#65719E', thickness: 3 }), 47, 184, 18) +
        put(letters('3', 18, 22, '#fff', { edge: '#7E3F15', thickness: 3 }), 203, 191, 18) +
        put(starry(), 125, 86, 84) +
        put(sunglasses(), 47, 124, 68, { tilt: -6 }) +
        put(wink(), 204, 136, 66, { tilt: 6 }),
    ),
  'groups/3.0x/group_unlock_img_3': () =>
    art(
      250,
      210,
      `<circle cx="125" cy="90" r="100" fill="${glow(125, 90, 100, ['#FFE98A', 0, 0.7], ['#FFE98A', 1, 0])}"/>` +
        put(openChest(metals.gold), 125, 138, 150) +
        put(sticker('gem-stone'), 125, 34, 44) +
        put(sticker('gem-stone'), 78, 50, 34, { tilt: -18 }) +
        put(sticker('gem-stone'), 172, 50, 34, { tilt: 18 }) +
        put(sticker('gem-stone'), 38, 40, 26, { tilt: -28 }) +
        put(sticker('gem-stone'), 212, 40, 26, { tilt: 28 }) +
        put(sunglasses(), 36, 122, 64, { tilt: -10 }) +
        put(wink(), 214, 122, 64, { tilt: 10 }) +
        put(starry(), 54, 176, 66, { tilt: -4 }),
    ),
  'groups/3.0x/intro_ribbon': () => art(320, 64, ribbon(320, 64, pinkCloth, 0.06), 'stretch'),
  'groups/canvas_img_anim': () => bigCanvas(118, 120),
  'groups/chat_new_canvas_img': () => bigCanvas(110, 110),
  'groups/group_card_add_icn': () =>
    art(
      53,
      57,
      put(bigCanvas(46, 50), 23, 25, 46) +
        put(disc(20, leaf, line('plus', '#fff', { thickness: 4.8 }), { rim: 2, share: 0.62 }), 42.5, 46, 20),
    ),
  'groups/chat_1st_guesser_img': () => framed(sticker('1st-place-medal'), 52),
  'groups/chat_2st_guesser_img': () => framed(sticker('2nd-place-medal'), 52),
  'groups/chat_drawing_img': () => framed(sticker('pencil'), 50),
  'groups/group_card_draw_icn': () => framed(sticker('pencil'), 47, 55),
  'groups/group_card_guess_icn': () =>
    group(
      70,
      70,
      [sticker('magnifying-glass-tilted-left'), 32, 32, 62],
      [sticker('hourglass-not-done'), 53, 50, 34, { tilt: 8 }],
    ),
  'groups/group_avatar_img': () =>
    art(
      100,
      100,
      `<g><circle cx="27" cy="40" r="13" fill="${lit('#9A9A9A', '#7A7A7A')}"/><path d="M5 83Q3 57 27 57T49 83V100H5Z" fill="${lit('#8C8C8C', '#6A6A6A')}"/><circle cx="73" cy="40" r="13" fill="${lit('#9A9A9A', '#7A7A7A')}"/><path d="M51 83Q49 57 73 57T95 83V100H51Z" fill="${lit('#8C8C8C', '#6A6A6A')}"/><circle cx="50" cy="35" r="17" fill="${lit('#D0D0D0', '#B4B4B4')}"/><path d="M21 88Q19 56 50 56T79 88V100H21Z" fill="${lit('#C8C8C8', '#A0A0A0')}"/></g>`,
    ),
  'groups/group_points_icn': () => framed(sticker('gem-stone'), 44),
  'groups/group_timer_icn': () =>
    art(
      42,
      42,
      '<g stroke-linecap="round"><path d="M21 3V8M16.5 3H25.5M33 9.5 35.5 12" stroke="#FF8A1F" stroke-width="4"/></g><circle cx="21" cy="25" r="15.5" fill="#C75A08"/><circle cx="21" cy="23.5" r="15.5" fill="#FF8A1F"/><circle cx="21" cy="23.5" r="11.8" fill="#fff"/>',
    ),
  'groups/group_trophy_icn': () => framed(sticker('trophy'), 80),
  'groups/trophy_gold': () => framed(sticker('trophy'), 113),
  'groups/trophy_silver': () => framed(sticker('trophy', silver), 90),
  'groups/trophy_bronze': () => framed(sticker('trophy', copper), 72),
  'groups/leaderboard_1st_base': podium(150, 150, '#FFF0A0', '#FFD04A', '#F59A12'),
  'groups/leaderboard_2nd_base': podium(120, 110, '#FFFFFF', '#D8E0F7', '#9AA7D1'),
  'groups/leaderboard_3rd_base': podium(120, 84, '#FBD3B3', '#E39A64', '#B5652F'),
  'groups/streak_icn': () => framed(plain('fire'), 42),
  'groups/streak_large_img': () =>
    group(108, 120, [sticker('fire'), 54, 56, 106], [sticker('adhesive-bandage'), 54, 78, 58, { tilt: -8 }]),
  'groups/streak_number_bg': () =>
    art(
      240,
      70,
      '<rect y="3" width="240" height="67" rx="16" fill="#BDB4EE"/><rect width="240" height="67" rx="16" fill="#ECE8FF"/><path d="M122-2 114 14 126 28 113 44 123 56 117 72" fill="none" stroke="#BDB4EE" stroke-width="5" stroke-linejoin="round"/><path d="M120-2 112 14 124 28 111 44 121 56 115 72" fill="none" stroke="#fff" stroke-width="3" stroke-linejoin="round"/>',
      'stretch',
    ),

  'groups/group_archive_icn': () => framed(plain('card-file-box'), 24),
  'groups/group_moderator_icn': () => framed(plain('shield'), 28),
  'groups/group_town': () => ({ ...finished('group-town'), fit: 'fill from below' as const }),
  // Continues from card to card without a visible seam, so its ends lie outside of the card.
  'groups/canvas_line': () => finished('canvas-line'),

  // the group's quest and race
  'quest/card_stand_1st': () => rankShield(metals.gold),
  'quest/card_stand_2nd': () => rankShield(metals.silver),
  'quest/card_stand_3rd': () => rankShield(metals.copper),
  'quest/bronze_chest_img': () => chest(metals.copper),
  'quest/silver_chest_img': () => chest(metals.silver),
  'quest/gold_chest_img': () => chest(metals.gold),
  'quest/platinum_chest_img': () => chest(metals.pearl),
  'quest/diamond_chest_img': () => chest(metals.blue),
  'quest/clock_line': () => art(6, 10, '<rect x="1.5" width="3" height="10" rx="1.5" fill="#353671"/>'),
  'quest/timer_img_anim': () =>
    art(
      20,
      20,
      `<circle cx="10" cy="10.5" r="9.3" fill="#2479CE"/><circle cx="10" cy="9.7" r="9.3" fill="#34AAFF"/><circle cx="10" cy="9.7" r="6.6" fill="#fff"/><g stroke="#AFB7EB" stroke-width="1.2" stroke-linecap="round">${[0, 90, 180, 270].map((turn) => `<path d="M10 4.5V5.5" transform="rotate(${turn} 10 9.7)"/>`).join('')}</g>`,
    ),
  'quest/group_lock_icn_big': () => framed(sticker('locked'), 60),
  'quest/group_lock_icn_small': () => framed(plain('locked'), 18),
  'guess_rush/lock_icn': () => framed(sticker('locked'), 40),
  'quest/leaderboard_card_graphic': () =>
    group(96, 82, [sticker('chequered-flag'), 66, 34, 62, { tilt: 8 }], [sticker('trophy'), 40, 46, 70]),
  'quest/top_contributor_icn': () => framed(plain('crown'), 16),
  'inspiration/free_icon': () => framed(sticker('wrapped-gift'), 30),
  'inspiration/insprtn_owl_dummy': () => framed(sticker('owl'), 40),
  profile_popup_strip: () =>
    art(
      311,
      68,
      `<path d="M0 15Q0 0 15 0H168L142 68H0Z" fill="${down('#7A5FE0', '#5E45C0')}"/><path d="M168 0H296Q311 0 311 15V68H142Z" fill="${down('#DC3B6C', '#C82F60')}"/><path d="M168 0 142 68" stroke="#fff" stroke-opacity=".8" stroke-width="3"/>`,
      'stretch',
    ),
};
