import { ScreenBackground } from '../../ui/frame/ScreenBackground';
import { appNavigator, type PageProps } from '../../ui/navigation/Navigator';
import { picture } from '../../ui/pictures/picture';
import { GameHeader } from '../GameHeader';
import { GameChat } from './GameChat';
import styles from './GameChatPage.module.css';

export default function GameChatPage({ args: [game] }: PageProps<'/gameChat'>) {
  return (
    <ScreenBackground className={styles.page}>
      <GameHeader game={game} onBack={() => appNavigator.back()} />
      <GameChat game={game} silence={<Listener />} />
    </ScreenBackground>
  );
}

/** Shown until the first message: Pencilo leans on the input bar and waits. */
const Listener = () => (
  <div className={styles.silence}>
    <img src={picture('pencilo_waits')} alt="" />
  </div>
);
