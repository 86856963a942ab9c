export const maxNameLength = 28;
const tooLong = `username can't be more than ${maxNameLength} characters`;

/** Returns why a text can't be a user name: "" for an empty text, undefined if it is valid. */
export function validateUserName(name: string): string | undefined {
  if (name === '') return '';
  if (name.includes(' ')) return 'username cannot have spaces';
  if (!/^[a-zA-Z0-9]/.test(name)) return 'username cannot start with special characters';
  if (name.length > maxNameLength) return tooLong;
  return undefined;
}

/**
 * Returns why a text can't be searched for; undefined if it can. Less strict than user names, since players also
 * search for display names, which may have any letters.
 */
export function validateSearchText(text: string): string | undefined {
  if (text.trim() === '') return '';
  return text.length > maxNameLength ? tooLong : undefined;
}

/** Returns the part of a display name that a user name can start with. */
export function userNameBase(displayName: string): string {
  return displayName
    .replace(/[^A-Za-z0-9]/g, '')
    .slice(0, 18)
    .toLowerCase();
}

/** Numbers of digits to append to a name, tried in this order until a name is free. */
export const nameNumberWidths = [2, 4, 8] as const;

export function withNameNumber(base: string, width: number): string {
  return `${base}${Math.floor(Math.random() * 10 ** width)}`;
}
