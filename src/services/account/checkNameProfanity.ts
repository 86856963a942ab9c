import { containsProfanity } from '../profanity';

/** Why a name can't be shown to others; nothing when it can. */
export function checkNameProfanity(name: string): string | undefined {
  return name !== '' && containsProfanity(name) ? 'Please remove inappropriate words' : undefined;
}
