import { page } from '../page';
import type { FunctionTopic } from './Functions';

/** The few pages of the web site that the game links to. An operator replaces them with its own. */
const pages: Readonly<Record<string, readonly [title: string, ...paragraphs: string[]]>> = {
  'terms-of-service': [
    'Terms of Service',
    'Scrawlix Me is a game of drawing and guessing. Play it for fun, and let others have fun too.',
    'What you draw and write is yours. By sending it you let the other players see it inside the game.',
    'Drawings and messages that insult, threaten or expose somebody are not allowed. Whoever sends them can be suspended.',
    'Coins and power-ups belong to the game and have no value outside it.',
  ],
  'privacy-policy': [
    'Privacy Policy',
    'The game keeps what it needs to run: your name and picture, your progress and purse, your games, drawings and messages.',
    'Other players see your name, picture, level and whether you are online, and the drawings and messages that you send them. Nobody sees your e-mail address.',
    'In the settings you can download everything that is kept about you, and ask for it to be deleted.',
  ],
  guidelines: [
    'FAQs & Guidelines',
    'Draw the word; do not write it. Letters and numbers spoil the fun of guessing.',
    'Stuck? Power-ups help: one takes wrong letters away, another puts a right one in its place.',
    'Somebody is unkind? Open the game’s settings and report or block them.',
  ],
};

export const sitePages: FunctionTopic = {
  pages: Object.fromEntries(
    Object.entries(pages).map(([name, [title, ...paragraphs]]) => [
      `/site/${name}.html`,
      () => ({ body: page(title, paragraphs.map((text) => `<p>${text}</p>`).join('\n')) }),
    ]),
  ),
};
