import { art, framed, line, plain, plate, put } from '../kit/kit.ts';

const reaction = (emoji: string) => () => plain(emoji);
const icon = (name: string) => () => framed(line(name, '#fff', { thickness: 2.8 }), 24);

/** Returns an icon on a pale tile of its own colour, for the rows of white sheets. */
const rowMark = (name: string, colour: string, face: string, edge: string) => () =>
  art(
    36,
    36,
    plate(36, 36, face, edge, { radius: 10, depth: 2 }) +
      put(line(name, colour, { thickness: 3 }), 18, 17, 22),
  );

export const chat = {
  'reactions/thumbs_up': reaction('thumbs-up'),
  'reactions/red_heart': reaction('red-heart'),
  'reactions/clapping_hands': reaction('clapping-hands'),
  'reactions/tears_of_joy': reaction('face-with-tears-of-joy'),
  'reactions/pouting': reaction('pouting-face'),
  'reactions/heart_eyes': reaction('smiling-face-with-heart-eyes'),
  'reactions/kissing': reaction('kissing-face-with-closed-eyes'),
  'reactions/partying': reaction('partying-face'),
  'icons/chat_off': icon('message-circle-off'),
  'icons/clock': icon('clock'),
  'icons/reply': icon('reply'),
  'icons/search': icon('search'),
  'icons/up': icon('chevron-up'),
  'icons/set_chat': rowMark('message-square', '#1683D8', '#E2F3FF', '#BFE1F8'),
  'icons/set_exit': rowMark('log-out', '#5227E8', '#E8E4FF', '#CBC2FA'),
  'icons/set_block': rowMark('ban', '#D9540A', '#FFEBD9', '#F8CDAA'),
  'icons/set_report': rowMark('flag', '#A86E00', '#FFF2CF', '#F2DA9A'),
  'icons/set_delete': rowMark('trash-2', '#D0241B', '#FFE3E0', '#F8BDB7'),
};
