import { readFileSync } from 'node:fs';
import { page } from '../page';
import type { FunctionTopic } from './Functions';

const inline = (file: URL) => `data:image/svg+xml;base64,${readFileSync(file, 'base64')}`;

/** Inlined, so that the page works without other files. */
const pictures = {
  pencilo: inline(new URL('../../assets/images/pencilo.svg', import.meta.url)),
  penciloSeeks: inline(new URL('../../assets/images/generated/pencilo_seeks.svg', import.meta.url)),
  bulb: inline(new URL('../../assets/images/generated/boost_hint_icn.svg', import.meta.url)),
  coin: inline(new URL('../../assets/images/generated/shop_coin_icn.svg', import.meta.url)),
  face: inline(new URL('../../assets/images/generated/emoji_icn.svg', import.meta.url)),
  party: inline(new URL('../../assets/images/generated/party_popper.svg', import.meta.url)),
  pencil: inline(new URL('../../assets/images/generated/pencil_icn.svg', import.meta.url)),
  shield: inline(new URL('../../assets/images/generated/kind_icn.svg', import.meta.url)),
};
type Picture = keyof typeof pictures;

interface SitePage {
  readonly title: string;
  /** Shown under the title, beside Pencilo. */
  readonly opening: string;
  readonly pencilo?: Picture;
  readonly cards: readonly (readonly [picture: Picture, heading: string, text: string])[];
  /** HTML below the cards. */
  readonly end: string;
}

/** Default content for the pages that the game links to. Operators replace them with their own. */
const pages: Readonly<Record<string, SitePage>> = {
  'terms-of-service': {
    title: 'Terms of Service',
    opening: 'Short enough to read while your friend draws.',
    cards: [
      [
        'party',
        'Have fun',
        'Scrawlix Me is a game of drawing and guessing. Play it for fun, and let others have fun too.',
      ],
      ['pencil', 'What you draw is yours', 'When you send a drawing, other players can see it in the game.'],
      [
        'shield',
        'Be kind',
        'Drawings and messages that insult, threaten or expose somebody are not allowed. Players who send them can be suspended.',
      ],
      ['coin', 'Play money', 'Coins and power-ups belong to the game and have no value outside it.'],
    ],
    end: '<p class="further">See also: <a href="privacy-policy.html">Privacy Policy</a></p>',
  },
  'privacy-policy': {
    title: 'Privacy Policy',
    opening: 'What the game knows about you, and who sees it.',
    cards: [
      [
        'pencil',
        'What is kept',
        'What the game needs to run: your name and picture, your progress and coins, your games, drawings and messages.',
      ],
      [
        'face',
        'What others see',
        'Your name, picture, level and whether you are online, and the drawings and messages you send them. Nobody sees your e-mail address.',
      ],
      [
        'shield',
        'You decide',
        'In the settings you can download everything that is kept about you, and ask for it to be deleted.',
      ],
    ],
    end: '<p class="further">See also: <a href="terms-of-service.html">Terms of Service</a></p>',
  },
  guidelines: {
    title: 'FAQs & Guidelines',
    opening: 'Stuck? Pencilo has seen it all before.',
    pencilo: 'penciloSeeks',
    cards: [
      [
        'pencil',
        'What can I draw?',
        'Draw the word, but don’t write it. Letters and numbers spoil the fun of guessing.',
      ],
      [
        'bulb',
        'I can’t guess it',
        'Power-ups help: one removes wrong letters, another puts a correct one in place.',
      ],
      [
        'shield',
        'Somebody is being unkind',
        'Swipe the game to the left, tap Settings and report or block the player.',
      ],
    ],
    // The button is handled by the game, which knows the player and the support address.
    end: `<p class="contact">Still stuck?
      <button type="button" onclick="parent.postMessage('contact', '*')">Contact Us</button></p>`,
  },
};

const body = ({ opening, pencilo = 'pencilo', cards, end }: SitePage) =>
  [
    `<p class="opening"><img src="${pictures[pencilo]}" alt="">${opening}</p>`,
    ...cards.map(
      ([picture, heading, text]) =>
        `<section><img src="${pictures[picture]}" alt=""><div><h2>${heading}</h2><p>${text}</p></div></section>`,
    ),
    end,
  ].join('\n');

export const sitePages: FunctionTopic = {
  pages: Object.fromEntries(
    Object.entries(pages).map(([name, content]) => [
      `/site/${name}.html`,
      () => ({ body: page(content.title, body(content)) }),
    ]),
  ),
};
