import { useMemo } from 'react';
import { removeUnsent, useUnsent } from '../../ui/useUnsent';

/** The fields that the player has filled in or changed. */
export interface GroupFields {
  /** Id of a new group, from the first try to create it. */
  readonly id?: string | undefined;
  readonly type?: 'public' | 'private';
  readonly name?: string;
  readonly description?: string;
  readonly minLevelToJoin?: number;
}
const noFields: GroupFields = {};
type StoredFields = { readonly [Field in keyof GroupFields]?: unknown };

/** The photo has a place of its own, since it is too large to be saved with every letter. */
const photoPlaceOf = (place: string) => `${place}Photo`;
/** The photo is a small PNG. Each of its bytes becomes a character, since the phone's storage only takes text. */
const textOf = (png: Uint8Array) => Array.from(png, (byte) => String.fromCharCode(byte)).join('');
const bytesOf = (text: string) => Uint8Array.from(text, (character) => character.charCodeAt(0));

/**
 * What a player enters about a group. It is there again after the phone has closed the game, until it is forgotten. A
 * field that is changed back to its value in `stored` counts as unchanged.
 */
export function useGroupForm(place: string, stored: StoredFields = {}) {
  const [fields, setFields] = useUnsent(place, noFields);
  const [photoText, setPhotoText] = useUnsent<string>(photoPlaceOf(place), '');
  const photo = useMemo(() => (photoText ? bytesOf(photoText) : undefined), [photoText]);
  return {
    fields,
    change: (changes: GroupFields) =>
      setFields((before) => {
        const entered = Object.entries({ ...before, ...changes }) as [keyof GroupFields, unknown][];
        return Object.fromEntries(entered.filter(([field, value]) => value !== stored[field]));
      }),
    photo,
    setPhoto: (png: Uint8Array) => setPhotoText(textOf(png)),
  };
}

export function forgetGroupForm(place: string): void {
  removeUnsent(place);
  removeUnsent(photoPlaceOf(place));
}
