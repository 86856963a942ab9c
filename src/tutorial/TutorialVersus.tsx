import { useState } from 'react';
import { VersusHeader, versusAvatarSize } from '../games/VersusHeader';
import { PlayerPhoto } from '../profile/PlayerPhoto';
import { PenciloAvatar } from '../profile/SpecialAvatars';
import type { GameDrawing } from '../records/DrawingData';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { service } from '../registry/services';
import { CoachBubble } from '../ui/coach/CoachBubble';
import { useChoreography } from '../ui/motion/useChoreography';
import { appNavigator } from '../ui/navigation/Navigator';
import styles from './TutorialVersus.module.css';
import { TutorialWordPage } from './TutorialWordPage';

/** Introduces Pencilo as the player's opponent, then opens the word selection. */
export function TutorialVersus({ drawings }: { readonly drawings: readonly GameDrawing[] }) {
  const [greets, setGreets] = useState(false);
  useChoreography(async (scene) => {
    await scene.wait(2000);
    setGreets(true);
    await scene.wait(3000);
    void appNavigator.pushPage(() => <TutorialWordPage drawings={drawings} />);
  });
  return (
    <>
      <VersusHeader
        ownAvatar={<PlayerPhoto playerId={service(OwnPlayer).playerId} size={versusAvatarSize} />}
        opponentAvatar={<PenciloAvatar size={versusAvatarSize} />}
        opponentName="Pencilo"
      />
      {greets && (
        <CoachBubble
          width={189}
          style={{ width: '11.8em' }}
          tip={{ side: 'up', at: 0.84 }}
          delay={100}
          origin="top right"
          className={styles.greeting}
        >
          Hey! Your first
          <br />
          game is with me
        </CoachBubble>
      )}
    </>
  );
}
