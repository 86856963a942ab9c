import { wordDifficulties } from '../../records/Word';
import { goHome, HomeTab } from '../../services/games/gameNavigation';
import { useBloc } from '../../state/useBloc';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { ScreenBackground } from '../../ui/frame/ScreenBackground';
import type { PageProps } from '../../ui/navigation/Navigator';
import { useBackHandler, useHolder } from '../../ui/navigation/pageHooks';
import { WordSelectionBloc } from './WordSelectionBloc';

export default function WordSelectionPage({
  args: [game, isRandomMatch, isNewGame],
}: PageProps<'/wordSelection'>) {
  const bloc = useHolder(
    () => new WordSelectionBloc({ game, isRandomMatch, isNewGame, onCoinsMissing: () => {} }),
  );
  const { choice } = useBloc(bloc);
  useBackHandler(() => {
    goHome(HomeTab.games, true);
    return true;
  });
  return (
    <ScreenBackground>
      {choice &&
        wordDifficulties.map((difficulty) => (
          <SoundButton
            key={difficulty}
            onTap={() => bloc.add({ type: 'WordChosenEvent', word: choice.words[difficulty] })}
          >
            {choice.words[difficulty].word}
          </SoundButton>
        ))}
    </ScreenBackground>
  );
}
