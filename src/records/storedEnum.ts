/** Each value with the form in which it is stored, in declared order. */
export type StoredForms<Value extends string> = Readonly<Record<Value, string | number>>;

/** The table of an enumeration whose values are stored by their own names. */
export function storedByName<Value extends string>(...values: Value[]): StoredForms<Value> {
  const forms = {} as Record<Value, string>;
  for (const value of values) forms[value] = value;
  return forms;
}

export function decodeStoredEnum<Value extends string>(forms: StoredForms<Value>, stored: unknown): Value {
  const supported = Object.values(forms).join(', ');
  if (stored === undefined || stored === null) {
    throw new TypeError(`A value must be provided. Supported values: ${supported}`);
  }
  for (const value of Object.keys(forms) as Value[]) if (forms[value] === stored) return value;
  throw new TypeError(`\`${stored}\` is not one of the supported values: ${supported}`);
}
