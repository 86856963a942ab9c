import type { Word } from '../../records/Word';
import { goHomeFromGame } from '../../services/home/homeNavigation';
import { useUnfinishedTurn } from '../../services/turns/unfinishedTurn';
import type { PageProps } from '../../ui/navigation/Navigator';
import { useHolder } from '../../ui/navigation/pageHooks';
import { AmountLabel } from '../../words/choice/AmountLabel';
import { WordSelectionBloc } from '../../words/choice/WordSelectionBloc';
import { WordSelectionScreen } from '../../words/choice/WordSelectionScreen';
import { ClosedGame } from '../ClosedGame';
import { GameWords } from './GameWords';

const coinsOf = (word: Word) => <AmountLabel amount={word.coinReward} />;

/** Word selection in a game of two. */
export default function WordSelectionPage({ args }: PageProps<'/wordSelection'>) {
  const [game] = args;
  const bloc = useHolder(() => new WordSelectionBloc(new GameWords(...args)));
  // Doesn't ask before the player leaves, since the offered words stay the same.
  useUnfinishedTurn(game.opponentId, false);
  return (
    <WordSelectionScreen bloc={bloc} rewardOf={coinsOf} onLeave={goHomeFromGame}>
      <ClosedGame game={game} isWanted={() => !game.game || game.myCanvasState === 'draw'} />
    </WordSelectionScreen>
  );
}
