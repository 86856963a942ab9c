export const maxNameLength = 28;
const tooLong = `username can't be more than ${maxNameLength} characters`;

/** Why a text can't be a user name: "" for an empty text, undefined when it can be one. */
export function validateUserName(name: string): string | undefined {
  if (name === '') return '';
  if (name.includes(' ')) return 'username cannot have spaces';
  if (!/^[a-zA-Z0-9]/.test(name)) return 'username cannot start with special characters';
  if (name.length > maxNameLength) return tooLong;
  return undefined;
}

/** Why players can't be searched by a text: unlike user names, the names that the game shows hold any letters. */
export function validateSearchText(text: string): string | undefined {
  if (text.trim() === '') return '';
  return text.length > maxNameLength ? tooLong : undefined;
}

/** What of a display name can start a user name. */
export function userNameBase(displayName: string): string {
  return displayName
    .replace(/[^A-Za-z0-9]/g, '')
    .slice(0, 18)
    .toLowerCase();
}

/** Digits of the numbers that are tried at the end of a name until one is free. */
export const nameNumberWidths = [2, 4, 8] as const;

export function withNameNumber(base: string, width: number, random = Math.random): string {
  return `${base}${Math.floor(random() * 10 ** width)}`;
}
