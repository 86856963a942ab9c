import { ask, type Question } from '../ui/overlays/ask';
import { PlayerPhoto } from './PlayerPhoto';

/** Asks whether to do something that concerns another player. */
export const askAboutPlayer = (playerId: string, question: Omit<Question, 'picture'>) =>
  ask({
    picture: <PlayerPhoto playerId={playerId} size={72} />,
    yes: 'Yes',
    no: 'No',
    height: 280,
    ...question,
  });
