import type { GameModel } from '../../data/games/GameModel';
import type { ProgressResult } from '../../registry/contracts/LevelProgressionService';
import { DepthButton } from '../../ui/buttons/DepthButton';
import type { WonCoins } from './earnWordCoins';

interface CorrectGuessResultProps {
  readonly game: GameModel;
  /** The artist sees it after the playback. */
  readonly isArtist?: boolean;
  readonly coins: WonCoins;
  readonly progress?: ProgressResult;
  readonly streak: { readonly before: number; readonly after: number };
  readonly onContinue: () => void;
}

export function CorrectGuessResult({ coins, streak, onContinue }: CorrectGuessResultProps) {
  return (
    <div style={{ position: 'absolute', inset: 0, background: '#000' }}>
      {streak.after} {coins.won}
      <DepthButton label="CONTINUE" onTap={onContinue} />
    </div>
  );
}
