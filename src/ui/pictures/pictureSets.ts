/** One badge for each title of the level table. */
export const badgeIds = [
  'bdgNewbie',
  'bdgDoodler',
  'bdgScribbler',
  'bdgSketcher',
  'bdgPainter',
  'bdgDesigner',
  'bdgIllustrator',
  'bdgCartoonist',
  'bdgColorist',
  'bdgSculptor',
  'bdgMuralist',
  'bdgInventor',
  'bdgVirtuoso',
  'bdgVisionary',
  'bdgMaestro',
  'bdgLegend',
] as const;

/** Pictures of the rewards in the list of all levels. */
export const rewardPictures = [
  ...([1, 2, 3, 4] as const).flatMap(
    (color) => [`giftColor${color}_open`, `giftColor${color}_close`] as const,
  ),
  ...badgeIds.map((id) => `badges/${id}` as const),
];

export const settingsIcons = (['sound', 'terms', 'privacy', 'contact', 'data', 'help'] as const).map(
  (name) => `settings/${name}` as const,
);

/** Icons of a turn. As SVG, each would run about a hundred filters whenever it's painted. */
export const turnIcons = ['w2e_icn', 'color_palette', 'trash'] as const;

/** Faces for players without a photo. Add new ones at the end, or existing players get another face. */
export const faceNames = [
  'fox',
  'panda',
  'koala',
  'frog',
  'tiger-face',
  'cat-face',
  'dog-face',
  'rabbit-face',
  'bear',
  'monkey-face',
  'lion',
  'mouse-face',
  'pig-face',
  'cow-face',
  'hamster',
  'polar-bear',
  'wolf',
  'raccoon',
  'unicorn',
  'chicken',
  'dragon-face',
  'robot',
  'alien',
  'horse-face',
] as const;

/** Frame sequences: the prefix of their names, the number of frames, and the digits of the frame number. */
export const sequences = {
  cinema_frame_: { frames: 2, digits: 1 },
  ink_celebration_: { frames: 10, digits: 1 },
  pagepeel_: { frames: 10, digits: 1 },
  reward_bg_frame_: { frames: 12, digits: 1 },
  tick_frame_: { frames: 18, digits: 1 },
  'groups/buy_canvas/new_canvas_cele_': { frames: 15, digits: 2 },
  'groups/canvas_anim_': { frames: 10, digits: 2 },
  'groups/group_light_spin_': { frames: 9, digits: 2 },
  'groups/group_star_': { frames: 10, digits: 2 },
  'groups/ripple_effect_img_': { frames: 9, digits: 2 },
  'guess_rush/mystery_box_1_': { frames: 7, digits: 1 },
  'guess_rush/mystery_box_2_': { frames: 7, digits: 1 },
  'guess_rush/mystery_box_3_': { frames: 7, digits: 1 },
  'guess_rush/mystery_box_4_': { frames: 7, digits: 1 },
  'guess_rush/mystery_box_5_': { frames: 7, digits: 1 },
  'inspiration/owl_idle_animation/insp_owl_idle_': { frames: 30, digits: 2 },
} as const;

/** Width in design pixels of the largest avatar whose cartoon face is a small picture. */
export const smallAvatar = 90;

export type BadgeId = (typeof badgeIds)[number];
export type FaceName = (typeof faceNames)[number];
export type SequenceName = keyof typeof sequences;
