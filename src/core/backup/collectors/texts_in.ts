/** The texts of a list that the section's rules have let through. */
export function textsIn(list: unknown): string[] {
  return Array.isArray(list) ? list.map(String) : [];
}
