/** The id of a record that belongs to one wallet, which the wallet's fingerprint stands for. */
export function scopedId(wallet: string, key: string): string {
  return `${wallet}|${key}`;
}

/** Null for an id that isn't one of those. */
export function splitScopedId(id: string): { readonly wallet: string; readonly key: string } | null {
  const bar = id.indexOf('|');
  return bar > 0 && bar < id.length - 1 ? { wallet: id.slice(0, bar), key: id.slice(bar + 1) } : null;
}
