import { containsProfanity } from '../profanity';

/** Returns why a name can't be shown to others, or undefined if it can. */
export function checkNameProfanity(name: string): string | undefined {
  return name !== '' && containsProfanity(name) ? 'Please remove inappropriate words' : undefined;
}
