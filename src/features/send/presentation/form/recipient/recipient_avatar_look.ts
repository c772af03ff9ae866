/** Two letters for a name: "alice.smith" → "AS", "bob" → "BO". A question mark where it has none of A to Z. */
export function initialsOf(label: string): string {
  const [first = '', second = ''] = label.split(/[^A-Za-z0-9]+/).filter((part) => part !== '');
  const initials = second ? first.slice(0, 1) + second.slice(0, 1) : first.slice(0, 2);
  return initials.toUpperCase() || '?';
}

/** In degrees, and always the same for a text. */
export function hueOf(seed: string): number {
  let hash = 0;
  for (let index = 0; index < seed.length; index += 1) {
    // Larger than bit operators can take.
    hash = (31 * hash + seed.charCodeAt(index)) % 2 ** 31;
  }
  return hash % 360;
}
