import { useMemo } from 'react';
import { LevelProgressionService } from '../../registry/contracts/LevelProgressionService';
import { service } from '../../registry/services';
import { useStream } from '../../state/useBloc';
import { LevelProgressBadge } from './LevelPill';

/** The player's own level. Renders nothing until it is loaded. */
export function HomeLevelBadge({ size }: { size?: number }) {
  const levels = useMemo(() => service(LevelProgressionService), []);
  const progress = useStream(levels.progress, levels.currentProgress);
  return progress ? <LevelProgressBadge {...progress} size={size} /> : null;
}
