import type { GameModel } from '../../data/games/GameModel';
import { DepthButton } from '../../ui/buttons/DepthButton';

interface MissedGuessResultProps {
  readonly game: GameModel;
  /** The artist sees it after the playback. */
  readonly isArtist?: boolean;
  readonly word: string;
  readonly lostStreak: number;
  readonly onContinue: () => void;
}

export function MissedGuessResult({ word, lostStreak, onContinue }: MissedGuessResultProps) {
  return (
    <div style={{ position: 'absolute', inset: 0, background: '#000' }}>
      {word} {lostStreak}
      <DepthButton label="CONTINUE" onTap={onContinue} />
    </div>
  );
}
