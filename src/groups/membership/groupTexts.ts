import { groupNameLengths, maxDescriptionLength } from '../../data/groups/groupLimits';
import { containsProfanity } from '../../services/profanity';
import { isBlank } from '../../ui/text';

const { min, max } = groupNameLengths;

/** Returns why this can't be the name of a new group. */
export function newNameError(name: string): string | undefined {
  const { length } = name.trim();
  if (isBlank(name)) return 'Please enter name';
  if (length < min || length > max) {
    return `Display Name should be between ${min} to ${max} characters`;
  }
  return containsProfanity(name) ? 'Invalid name' : undefined;
}

export const newDescriptionError = (description: string): string | undefined =>
  containsProfanity(description) ? 'Invalid Description' : undefined;

function editedTextError(text: string, shortest: number, longest: number): string | undefined {
  if (text.trim().length < shortest) return `Should be atleast ${shortest} characters`;
  if (text.length > longest) return `Can't be more than ${longest} characters`;
  return containsProfanity(text) ? 'Please remove inappropriate words' : undefined;
}

export const editedNameError = (name: string): string | undefined =>
  editedTextError(isBlank(name) ? '' : name, min, max);
export const editedDescriptionError = (description: string): string | undefined =>
  editedTextError(description, 0, maxDescriptionLength);
