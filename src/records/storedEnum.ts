/** Values of an enumeration: a list, or a table with their stored forms if these differ from the names. */
export type StoredForms<Value extends string> = readonly Value[] | Readonly<Record<Value, string | number>>;

/** Returns the value for a stored form. Throws if it is missing or unknown, so that the whole record fails. */
export function decodeStoredEnum<Value extends string>(forms: StoredForms<Value>, stored: unknown): Value {
  const values = (Array.isArray(forms) ? forms : Object.keys(forms)) as readonly Value[];
  const formOf = Array.isArray(forms) ? undefined : (forms as Readonly<Record<Value, string | number>>);
  const found = values.find((value) => (formOf ? formOf[value] : value) === stored);
  if (found !== undefined) return found;
  const supported = Object.values(forms).join(', ');
  throw new TypeError(
    stored === undefined || stored === null
      ? `A value must be provided. Supported values: ${supported}`
      : `\`${stored}\` is not one of the supported values: ${supported}`,
  );
}
