import { useEffect } from 'react';
import { prepareConfetti } from '../ui/motion/confetti';
import { mysteryBox } from '../ui/pictures/mysteryBox';
import { type FilmName, type PictureName, preloadOneByOne } from '../ui/pictures/picture';
import { prepareTexts, type TextSizes } from '../ui/preparedTexts';

type Kind = 'drawing' | 'guess' | 'groupGuess' | 'eventGuess';

type Images = readonly (PictureName | FilmName)[];

const won: Images = ['fantastic_text', 'pencilo', 'films/pagepeel_', 'reward_banner', 'xp_reward_icn'];
const missed: Images = ['uhh-no', 'grey_page_bg', 'leaves', 'sad_pencil'];
const images: Readonly<Record<Kind, Images>> = {
  drawing: [
    'pencilo',
    'xp_reward_icn',
    'xp_icn',
    'films/tick_frame_',
    'groups/share_but_icn',
    'tray_start_but',
  ],
  guess: [...won, ...missed],
  groupGuess: [...won, 'groups/group_points_icn', 'groups/group_trophy_icn', ...missed],
  eventGuess: [
    'fantastic_text',
    'guess_rush/level_ribbon',
    'guess_rush/empty_bg_1',
    'guess_rush/empty_bg_2',
    'guess_rush/empty_bg_3',
    'guess_rush/guess_rush_timer',
    'tick_icn',
    ...([1, 2, 3, 4, 5] as const).map(mysteryBox),
  ],
};
const guessTexts: TextSizes = {
  500: [18],
  600: [16],
  700: [18, 24],
  800: [15, 20, 24, 28],
  900: [16, 34, 128],
  1000: [52, 132],
};
/** Font weights and design sizes that first appear on the last screens. */
const texts: Readonly<Record<Kind, TextSizes>> = {
  drawing: { 500: [15], 900: [38] },
  guess: guessTexts,
  groupGuess: guessTexts,
  eventGuess: { 500: [18], 600: [16], 900: [12, 16, 28] },
};
const masks = ['films/reward_bg_frame_'] as const;

/**
 * Loads pictures and confetti of a round's last screens during the round. One at a time: all at once would make the
 * pen or the replay stutter.
 */
export function usePreparedEnd(kind: Kind): void {
  useEffect(() => {
    let isHere = true;
    const isWanted = () => isHere;
    void (async () => {
      await prepareTexts(texts[kind], isWanted);
      await preloadOneByOne(images[kind], { isWanted });
      if (kind === 'drawing') return;
      await preloadOneByOne(masks, { use: 'mask', isWanted });
      if (isHere) await prepareConfetti();
    })();
    return () => {
      isHere = false;
    };
  }, [kind]);
}
