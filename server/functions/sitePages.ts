import { readFileSync } from 'node:fs';
import { page } from '../page';
import type { FunctionTopic } from './Functions';

interface SitePage {
  readonly title: string;
  /** Stands under the title. */
  readonly opening: string;
  /** One thought each. */
  readonly cards: readonly (readonly [heading: string, text: string])[];
}

/** The few pages of the web site that the game links to. An operator replaces them with its own. */
const pages: Readonly<Record<string, SitePage>> = {
  'terms-of-service': {
    title: 'Terms of Service',
    opening: 'Short enough to read while your friend draws.',
    cards: [
      [
        'Have fun',
        'Scrawlix Me is a game of drawing and guessing. Play it for fun, and let others have fun too.',
      ],
      ['What you draw is yours', 'By sending it you let the other players see it inside the game.'],
      [
        'Be kind',
        'Drawings and messages that insult, threaten or expose somebody are not allowed. Whoever sends them can be suspended.',
      ],
      ['Play money', 'Coins and power-ups belong to the game and have no value outside it.'],
    ],
  },
  'privacy-policy': {
    title: 'Privacy Policy',
    opening: 'What the game knows about you, and who sees it.',
    cards: [
      [
        'What is kept',
        'What the game needs to run: your name and picture, your progress and purse, your games, drawings and messages.',
      ],
      [
        'What others see',
        'Your name, picture, level and whether you are online, and the drawings and messages that you send them. Nobody sees your e-mail address.',
      ],
      [
        'You decide',
        'In the settings you can download everything that is kept about you, and ask for it to be deleted.',
      ],
    ],
  },
  guidelines: {
    title: 'FAQs & Guidelines',
    opening: 'Good to know before the next drawing.',
    cards: [
      ['Draw it, don’t write it', 'Letters and numbers spoil the fun of guessing.'],
      ['Stuck?', 'Power-ups help: one takes wrong letters away, another puts a right one in its place.'],
      ['Somebody is unkind?', 'Open the game’s settings and report or block them.'],
    ],
  },
};

const pencilo = readFileSync(new URL('../../assets/images/pencilo.svg', import.meta.url), 'base64');

const body = ({ opening, cards }: SitePage) =>
  `<p class="opening"><img src="data:image/svg+xml;base64,${pencilo}" alt="">${opening}</p>\n${cards
    .map(([heading, text]) => `<section><h2>${heading}</h2><p>${text}</p></section>`)
    .join('\n')}`;

export const sitePages: FunctionTopic = {
  pages: Object.fromEntries(
    Object.entries(pages).map(([name, content]) => [
      `/site/${name}.html`,
      () => ({ body: page(content.title, body(content)) }),
    ]),
  ),
};
