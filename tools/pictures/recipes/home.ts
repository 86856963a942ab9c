import {
  type Art,
  art,
  cutShape,
  disc,
  finished,
  framed,
  group,
  leaf,
  letters,
  line,
  lit,
  pink,
  pinkCloth,
  plain,
  put,
  recoloured,
  ribbon,
  sky,
  sparkle,
  sticker,
} from '../kit/kit.ts';

const friends = (size: number): Art =>
  group(
    size,
    size,
    [sticker('smiling-face-with-sunglasses'), size * 0.29, size * 0.31, size * 0.56, { tilt: -8 }],
    [sticker('winking-face'), size * 0.72, size * 0.31, size * 0.54, { tilt: 8 }],
    [sticker('star-struck'), size * 0.5, size * 0.66, size * 0.64],
  );

const crossedTools = (size: number): Art =>
  group(
    size,
    size,
    [sticker('paintbrush'), size * 0.52, size * 0.5, size * 0.98, { mirrored: true }],
    [sticker('pencil'), size * 0.48, size * 0.5, size * 0.98],
  );

const newGame = (size: number) => () => {
  const button = disc(80, sky, undefined, { rim: 4 });
  const plus = disc(30, pink, line('plus', '#fff', { thickness: 4.5 }), { rim: 2.5, share: 0.6 });
  return framed(art(80, 80, button.body + put(crossedTools(48), 38, 37, 50) + put(plus, 64, 63, 29)), size);
};

/** Colours for the wrapped gift. Paper and ribbon are recoloured separately. */
const goldRibbon = { hue: 55, strength: 1.1, brightness: 1.3 };
const gifts = {
  yellow: undefined,
  green: recoloured({ hue: 82, strength: 0.68, brightness: 0.82 }, goldRibbon),
  blue: recoloured({ hue: 165 }, goldRibbon),
  pink: recoloured({ hue: 285 }, { hue: 262, brightness: 1.15 }),
};
type GiftColour = keyof typeof gifts;

const closedGift = (colour: GiftColour) => () => framed(sticker('wrapped-gift', gifts[colour]), 56);

/** The gift with its lid lifted and tilted, and light in the gap. */
function openGift(colour: GiftColour) {
  return () => {
    const whole = plain('wrapped-gift', gifts[colour]);
    const lid = 'translate(1 -4.6) rotate(13 28 14)';
    const body = '<path d="M5 14.6H27V28Q27 30 25 30H7Q5 30 5 28Z"/>';
    const cover = `<path transform="${lid}" d="M4.3 8H5.5Q4 2 9 2 12 2 14 3.5 16 2.4 18 3.5 20 2 23 2 28 2 26.5 8H27.7Q29 8 29 9.3V13.7Q29 15 27.7 15H4.3Q3 15 3 13.7V9.3Q3 8 4.3 8Z"/>`;
    const sole = (dy: number, paint: string, opacity: number) =>
      `<g fill="${paint}" stroke="${paint}" stroke-width="3" stroke-linejoin="round" opacity="${opacity}" transform="translate(0 ${dy})">${body}${cover}</g>`;
    return framed(
      {
        x: -1,
        y: -9.5,
        width: 40,
        height: 42.5,
        body:
          `<defs><clipPath id="below"><path d="M-4 15.04H36V40H-4Z"/></clipPath><clipPath id="above"><path d="M-4-4H36V15.04H-4Z"/></clipPath><g id="gift">${whole.body}</g></defs>` +
          `${sole(1.2, '#15123A', 0.38)}${sole(0, '#fff', 1)}<path d="M7 12.6H25L27 15.2H5Z" fill="#5B2352"/><use href="#gift" clip-path="url(#below)"/>` +
          `<g transform="${lid}"><use href="#gift" clip-path="url(#above)"/></g>` +
          `<path fill="#FFF6B8" stroke="#FFB21E" stroke-width=".5" d="${sparkle(9.5, 12.6, 3.4)}${sparkle(16, 14, 4.6)}${sparkle(22.5, 14.4, 3)}"/>`,
      },
      56,
    );
  };
}

const paper = (extra: string) =>
  `<g transform="rotate(7 80 66)"><rect x="26" y="19" width="108" height="104" rx="14" fill="#2A1470" opacity=".3"/><rect x="26" y="17" width="108" height="104" rx="14" fill="#AFB7EB"/><rect x="26" y="14" width="108" height="104" rx="14" fill="#fff"/>${extra}</g>`;

const inked = (body: string) => `<g fill="none" stroke-linecap="round" stroke-linejoin="round">${body}</g>`;

const envelopeFriends = () =>
  group(
    150,
    150,
    [sticker('smiling-face-with-sunglasses'), 38, 50, 62, { tilt: -12 }],
    [sticker('winking-face'), 114, 50, 62, { tilt: 12 }],
    [sticker('star-struck'), 76, 37, 68],
    [sticker('incoming-envelope'), 70, 94, 118],
  );

const clapper = (size: number) => () => {
  const play = cutShape(
    20,
    20,
    'M5 3.5 17 10 5 16.5Z',
    '<path d="M5 3.5 17 10 5 16.5Z" fill="#34AAFF" stroke="#34AAFF" stroke-width="2" stroke-linejoin="round"/>',
    5,
  );
  return framed(group(40, 40, [sticker('clapper-board'), 20, 20, 40], [play, 21, 25, 17]), size);
};

export const home = {
  // tabs and the round start button
  tab_games_icn: () => crossedTools(40),
  tab_group_icn: () => friends(40),
  tab_events_icn: () => framed(sticker('spiral-calendar'), 40),
  tab_shop_icn: () => framed(sticker('shopping-bags'), 40),
  home_hud_but: newGame(80),
  tray_start_but: newGame(70),

  // inventory and rewards
  coin_icn: () => finished('coin'),
  shop_coin_icn: () => finished('coin'),
  'inspiration/price_icn': () => finished('coin'),
  coin_stack_small: () => finished('coins'),
  xp_icn: () => finished('xp'),
  xp_reward_icn: () => finished('xp'),
  landing_toys: () =>
    group(
      390,
      320,
      [sticker('rocket'), 57, 163, 54, { tilt: -14 }],
      [sticker('ghost'), 337, 179, 54, { tilt: 12 }],
      [sticker('doughnut'), 342, 286, 48, { tilt: -10 }],
    ),
  gift_graphic: () =>
    group(
      155,
      105,
      [finished('coins'), 32, 76, 56],
      [finished('coins'), 124, 78, 50, { mirrored: true }],
      [sticker('wrapped-gift'), 78, 54, 92],
      [sticker('sparkles'), 130, 28, 34],
    ),
  giftColor1_close: closedGift('yellow'),
  giftColor2_close: closedGift('green'),
  giftColor3_close: closedGift('blue'),
  giftColor4_close: closedGift('pink'),
  giftColor1_open: openGift('yellow'),
  giftColor2_open: openGift('green'),
  giftColor3_open: openGift('blue'),
  giftColor4_open: openGift('pink'),
  levelup_new_img: () => finished('level-plate'),

  // Cards of the home screen. The player's avatar lies on the paper's lower left corner.
  newhome_ban_draw_img: () =>
    art(
      150,
      150,
      paper(
        inked(
          '<path stroke="#FFC400" stroke-width="6" d="M60 40a10 10 0 1 0 .1 0M60 28V27M77 50H78M72 38 73 37M48 38 47 37M43 50H42"/><path stroke="#34AAFF" stroke-width="6.5" d="M88 74V51L104 35 120 51V70"/><path stroke="#FF5FA8" stroke-width="6.5" d="M99 74V62H109V72"/>',
        ),
      ) + put(sticker('pencil'), 112, 104, 66, { tilt: -4 }),
    ),
  newhome_ban_guess_img: () =>
    art(
      150,
      150,
      paper(
        inked(
          '<path stroke="#8C5BF0" stroke-width="13" d="M62 42Q64 25 81 26 99 28 96 44 93 54 81 59V64M81 82V83"/><path stroke="#34AAFF" stroke-width="7" d="M38 34Q45 26 51 33"/><path stroke="#FFC400" stroke-width="7" d="M110 34Q117 42 122 32"/>',
        ),
      ) + put(sticker('magnifying-glass-tilted-left'), 116, 108, 62),
    ),
  newhome_ban_invite_img: envelopeFriends,
  newhome_ban_noti_img: () =>
    art(
      150,
      150,
      put(sticker('bell'), 73, 79, 128, { tilt: -8 }) +
        put(
          disc(46, { light: '#FF7088', face: '#E8385A', edge: '#A81C3C' }, letters('1', 12, 20, '#fff'), {
            rim: 3,
            share: 0.26,
          }),
          112,
          40,
          50,
        ),
    ),
  newhome_ban_random_img: () => framed(sticker('game-die'), 55),
  newhome_ban_chat_img: () =>
    group(50, 50, [sticker('speech-balloon'), 25, 25, 50], [plain('waving-hand'), 25, 22, 20]),
  home_ban_tag: () =>
    art(
      100,
      20,
      '<path d="M5 2H96Q99 2 97.5 4.5L91 18Q90 20 87.5 20H5Q0 20 0 15V7Q0 2 5 2Z" fill="#D9930B"/><path d="M5 0H96Q99 0 97.5 2.5L91.5 15.5Q90.5 17.5 88 17.5H5Q0 17.5 0 12.5V5Q0 0 5 0Z" fill="#FFD84D"/>',
      'stretch',
    ),
  emoji_icn: () => framed(plain('grinning-face-with-big-eyes'), 20),
  avatar_face_image: () =>
    art(
      60,
      60,
      '<g transform="translate(0 2)"><ellipse cx="20" cy="24" rx="6" ry="8" fill="#fff"/><ellipse cx="40" cy="24" rx="6" ry="8" fill="#fff"/><path d="M17 39Q30 51 43 39" fill="none" stroke="#fff" stroke-width="5.5" stroke-linecap="round"/></g>',
    ),

  // New game, word choice and offers. The envelope is placed low in its square.
  invite_icn: () => art(50, 50, put(sticker('incoming-envelope'), 25, 15.5, 58)),
  random_icn: () => framed(sticker('game-die'), 50),
  'groups/create_group_icn': () =>
    withMark(disc(28, leaf, line('plus', '#fff', { thickness: 4.5 }), { rim: 2.5, share: 0.62 })),
  'groups/join_group_icn': () =>
    withMark(disc(28, sky, line('arrow-right', '#fff', { thickness: 4.5 }), { rim: 2.5, share: 0.62 })),
  'quest/group_blue_icn': () =>
    withMark(disc(28, sky, line('plus', '#fff', { thickness: 4.5 }), { rim: 2.5, share: 0.62 })),
  w2e_icn: clapper(40),
  'inspiration/video_icon': clapper(30),
  w2e_coins_img: () =>
    art(140, 140, put(clapper(40)(), 66, 60, 118, { tilt: -6 }) + put(finished('coins'), 106, 108, 62)),
  word_pack_ribbon: () => art(200, 36, ribbon(200, 36, pinkCloth, 0), 'stretch'),

  // the bomb of the guessing board
  bomb_burst: () => {
    const layer = (colour: string, size: number, turn: number) =>
      `<path d="${jags}" fill="${colour}" transform="translate(110 110) rotate(${turn}) scale(${size}) translate(-110 -110)"/>`;
    return framed(
      cutShape(
        212,
        210,
        jags,
        `${layer('#FF5A2E', 1, 0)}${layer('#FF9A2E', 0.78, 14)}${layer('#FFDF4D', 0.56, 2)}<circle cx="110" cy="110" r="25" fill="#fff"/>`,
        12,
      ),
      262,
    );
  },
  bomb_smoke: () =>
    art(
      80,
      70,
      '<g fill="#8A86B8" stroke="#fff" stroke-width="8" paint-order="stroke"><path d="M27 22A18 18 0 0 1 33 18 20 20 0 0 1 69 38 14 14 0 0 1 52 59 13 13 0 0 1 32 61 18 18 0 0 1 27 22Z"/></g><g fill="#B5B2DA"><circle cx="25" cy="35" r="8.5"/><circle cx="47" cy="26" r="10.5"/></g>',
    ),

  // questions and notices
  kind_icn: () => framed(sticker('shield'), 46),
  toast_link_icn: () => framed(sticker('link'), 38),
  party_popper: () => framed(sticker('party-popper'), 50),
  popup_error: () => framed(sticker('warning'), 100),
  popup_exitgame: () => group(90, 90, [sticker('door'), 40, 45, 84], [sticker('waving-hand'), 68, 60, 44]),
  popup_gameupdate_icn: () => framed(sticker('hammer-and-wrench'), 90),
  popup_remove_player: () => framed(sticker('prohibited'), 90),
  popup_sad: () => framed(sticker('crying-face'), 60),
  popup_trash: () => framed(sticker('wastebasket'), 75),
  alert_noti_icn: () => framed(plain('prohibited'), 30),
  delete_noti_icn: () =>
    disc(30, { light: '#FF7088', face: '#E8385A', edge: '#A81C3C' }, plain('wastebasket')),
  notif_prompt_graphic: () =>
    art(
      230,
      120,
      messageCard(12, 26, '#34AAFF', -6) +
        messageCard(134, 20, '#F23D9A', 6) +
        put(sticker('bell'), 115, 62, 108),
    ),
  rating_graphic: () =>
    art(
      180,
      150,
      [-2, -1, 0, 1, 2]
        .map((at) => put(goldStar(), 90 + at * 34, 24 + at * at * 7, at === 0 ? 44 : 36, { tilt: at * 12 }))
        .join('') + put(sticker('smiling-face-with-heart-eyes'), 90, 98, 98),
    ),
  events_coming_soon: () =>
    group(
      190,
      190,
      [sticker('spiral-calendar'), 95, 98, 160, { tilt: -4 }],
      [sticker('sparkles'), 152, 44, 66],
    ),
};

const jags =
  'M206 90L170 114L190 137L155 140L180 189L132 155L128 198L106 170L79 203L80 155L47 166L65 132L6 131L50 106L25 81L65 80L45 37L88 65L93 28L114 50L144 10L140 65L177 50L155 88Z';

const withMark = (mark: Art) => art(65, 65, put(friends(60), 30, 30, 60) + put(mark, 51.5, 51, 27));

const goldStar = () => {
  const shape =
    'M20 3.5Q21.5 3.5 22.3 5L26.5 13.3 35.8 14.7Q39 15.3 36.8 17.7L30 24.3 31.6 33.6Q32 36.8 29 35.4L20.5 30.9 12 35.4Q9 36.8 9.4 33.6L11 24.3 4.2 17.7Q2 15.3 5.2 14.7L14.5 13.3 18 5Q18.7 3.5 20 3.5Z';
  return cutShape(
    40,
    40,
    shape,
    `<path d="${shape}" fill="${lit('#FFF08A', '#FFA31F')}"/><path d="M13 17.5Q16 16.8 18 12" fill="none" stroke="#fff" stroke-opacity=".8" stroke-width="2.8" stroke-linecap="round"/>`,
    4,
  );
};

const messageCard = (x: number, y: number, colour: string, turn: number) =>
  `<g transform="translate(${x} ${y}) rotate(${turn} 42 30)"><rect y="3" width="84" height="62" rx="13" fill="#AFB7EB"/><rect width="84" height="62" rx="13" fill="#fff"/><circle cx="19" cy="20" r="9" fill="${colour}"/><path d="M36 16H68M36 26H58M12 42H70" stroke="#D5DAF8" stroke-width="6" stroke-linecap="round"/></g>`;
