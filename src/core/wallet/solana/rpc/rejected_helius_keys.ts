const rejected = new Set<string>();

/** Keys that their provider refused. They stay unused until the app starts anew. */
export const rejectedHeliusKeys = {
  add: (key: string): void => void rejected.add(key),
  has: (key: string): boolean => rejected.has(key),
};
