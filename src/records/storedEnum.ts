/** An enumeration's values in declared order; with their stored forms where these differ from the names. */
export type StoredForms<Value extends string> = readonly Value[] | Readonly<Record<Value, string | number>>;

/** Fails on a missing value and on one that is no stored form, so the record that holds it is unreadable. */
export function decodeStoredEnum<Value extends string>(forms: StoredForms<Value>, stored: unknown): Value {
  const pairs: [value: Value, form: unknown][] = Array.isArray(forms)
    ? forms.map((value) => [value, value])
    : (Object.entries(forms) as [Value, unknown][]);
  const supported = pairs.map(([, form]) => form).join(', ');
  if (stored === undefined || stored === null) {
    throw new TypeError(`A value must be provided. Supported values: ${supported}`);
  }
  const found = pairs.find(([, form]) => form === stored);
  if (!found) throw new TypeError(`\`${stored}\` is not one of the supported values: ${supported}`);
  return found[0];
}
