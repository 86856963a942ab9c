import { ScreenBackground } from '../../ui/frame/ScreenBackground';
import { appNavigator, type PageProps } from '../../ui/navigation/Navigator';
import { GameHeader } from '../GameHeader';
import { GameChat } from './GameChat';
import styles from './GameChatPage.module.css';

export default function GameChatPage({ args: [game] }: PageProps<'/gameChat'>) {
  return (
    <ScreenBackground className={styles.page}>
      <GameHeader game={game} onBack={() => appNavigator.back()} />
      <GameChat game={game} />
    </ScreenBackground>
  );
}
