/**
 * Background on which pictures stand in the game, by the first rule that matches their name. Night is the most
 * common.
 */
const rules: [names: RegExp, ground: string][] = [
  [
    /^(apple_logo|card_like_filled|edit_icn|return_icn|shuffle_icn|share_|home_chat|popup_|groups\/(streak_icn|group_(private|public)|spotlight_views|chat_1st|chat_2st|chat_drawing|chat_noguess|chat_expired|group_home2)|quest\/(clock_line|card_stand|top_contrib|group_lock_icn_small)|coin_stack|rating|notif_prompt|board|sad_pencil|ftue_hand|guess_(close|fast)|inspiration\/(price|video|free|insprtn_owl)|game_over_tick|badges|insp_owl|xp_|emoji_icn)/,
    'paper',
  ],
  [/^(boost_.*_icn)/, 'candy'],
  [
    /(_text|^uhh|pagepeel|reward_bg|new_canvas_cele|group_light|group_star|ripple|mystery_box|you_lost|reward_banner|congrat|bravo|grey_page|levelup|ftue_reward|trophy_|lets_scrawlix|timesup|confetti|leaves)/,
    'veil',
  ],
  [/^(newhome_ban|home_ban_tag|avatar_face|groups\/group_avatar)/, 'card'],
  [
    /^(create_but|add_color|color_|pencil_icn|eraser|undo|trash|empty_tile|groups\/(group_addstate|group_drawstate|group_guessstate|group_sentstate|group_waitstate|canvas_anim))/,
    'tray',
  ],
];

export const groundOf = (name: string) => rules.find(([names]) => names.test(name))?.[1] ?? 'night';
