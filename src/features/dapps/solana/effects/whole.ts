type Whole<T> = { readonly [Name in keyof T]: NonNullable<T[Name]> };

/** The fields when none of them is missing; otherwise null. */
export function whole<const T extends object>(fields: T): Whole<T> | null {
  return Object.values(fields).every((field) => (field ?? null) !== null) ? (fields as Whole<T>) : null;
}
