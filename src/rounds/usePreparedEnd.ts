import { useEffect } from 'react';
import { prepareConfetti } from '../ui/motion/confetti';
import { mysteryBox } from '../ui/pictures/mysteryBox';
import { type FilmName, type PictureName, preloadOneByOne } from '../ui/pictures/picture';
import { prepareTexts } from '../ui/preparedTexts';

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
const masks = ['films/reward_bg_frame_'] as const;

/**
 * Prepares pictures, confetti and texts of a round's last screens during the round. One at a time: all at once would
 * make the pen or the replay stutter.
 */
export function usePreparedEnd(kind: Kind): void {
  useEffect(() => {
    let isHere = true;
    const isWanted = () => isHere;
    void (async () => {
      await preloadOneByOne(images[kind], { isWanted });
      if (kind !== 'drawing') {
        await preloadOneByOne(masks, { use: 'mask', isWanted });
        if (isHere) await prepareConfetti();
      }
      await prepareTexts(isWanted);
    })();
    return () => {
      isHere = false;
    };
  }, [kind]);
}
