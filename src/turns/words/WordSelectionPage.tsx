import type { Word } from '../../records/Word';
import type { WordChoice } from '../../registry/contracts/WordService';
import { goHome, HomeTab } from '../../services/games/gameNavigation';
import { useBloc } from '../../state/useBloc';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { HeaderBackButton } from '../../ui/buttons/HeaderBackButton';
import { HeaderCoinBalance } from '../../ui/coins/HeaderCoinBalance';
import { ScreenBackground } from '../../ui/frame/ScreenBackground';
import { LoadingSpinner } from '../../ui/loading/LoadingSpinner';
import type { PageProps } from '../../ui/navigation/Navigator';
import { useBackHandler, useHolder } from '../../ui/navigation/pageHooks';
import { CoinAmountLabel } from './CoinAmountLabel';
import { SpecialWordsSection } from './SpecialWordsSection';
import { WordChoiceCard } from './WordChoiceCard';
import { refreshPrice, WordSelectionBloc } from './WordSelectionBloc';
import styles from './words.module.css';

/** Before a drawing turn the player picks its word. */
export default function WordSelectionPage({
  args: [game, isRandomMatch, isNewGame],
}: PageProps<'/wordSelection'>) {
  const bloc = useHolder(() => new WordSelectionBloc({ game, isRandomMatch, isNewGame }));
  const { choice, failed } = useBloc(bloc);
  const leave = () => goHome(HomeTab.games, true);
  useBackHandler(() => {
    leave();
    return true;
  });
  return (
    <ScreenBackground className={styles.page}>
      <header className={styles.header}>
        <HeaderBackButton onTap={leave} />
        <h1>Select a Word</h1>
        <HeaderCoinBalance />
      </header>
      <div className={styles.scroller}>
        {choice ? (
          <Words choice={choice} bloc={bloc} />
        ) : (
          <div className={styles.waiting}>
            {failed ? (
              <>
                <p>The words could not be loaded.</p>
                <DepthButton
                  label="Try again"
                  width={130}
                  onTap={() => bloc.add({ type: 'RetryWordsEvent' })}
                />
              </>
            ) : (
              <LoadingSpinner />
            )}
          </div>
        )}
      </div>
    </ScreenBackground>
  );
}

const coinsOf = (word: Word) => <CoinAmountLabel amount={word.coinReward} />;

function Words({ choice, bloc }: { choice: WordChoice; bloc: WordSelectionBloc }) {
  const { words, specialWords, dailySpecialWord } = choice;
  const pick = (word: Word) => bloc.add({ type: 'WordChosenEvent', word });
  return (
    <>
      <WordChoiceCard
        words={words}
        refreshPrice={refreshPrice}
        rewardOf={coinsOf}
        onPick={pick}
        onRefresh={() => bloc.add({ type: 'WordRefreshEvent' })}
      />
      <SpecialWordsSection
        words={dailySpecialWord ? [dailySpecialWord, ...specialWords] : specialWords}
        rewardOf={coinsOf}
        onPick={pick}
      />
    </>
  );
}
