import { type CreatePlayerState, shortestName } from './CreatePlayerBloc';

/** Returns the message about the name in the field. */
export function nameFeedback({ status, name, check }: CreatePlayerState): {
  tone: 'good' | 'bad';
  text: string;
} {
  if (status === 'error')
    return { tone: 'bad', text: `Username has to be at least ${shortestName} characters` };
  if (status === 'failed' && !check) return { tone: 'bad', text: 'That did not work. Please try again' };
  if (status === 'late') return { tone: 'bad', text: "Can't reach the game. Please try again" };
  if (name.length < shortestName) return { tone: 'good', text: '' };
  switch (check?.status) {
    case 'invalidSearchTerm':
      return { tone: 'bad', text: check.message };
    case 'playerExists':
      return { tone: 'bad', text: 'Username already taken' };
    case 'playerDoesNotExists':
      return { tone: 'good', text: 'Username is available' };
    default:
      return { tone: 'good', text: '' };
  }
}
