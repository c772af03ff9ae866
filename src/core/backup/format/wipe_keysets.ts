import type { AccountKeyset } from './account_keyset';

/** For copies that nobody uses any more: the stored ones stay. */
export function wipeKeysets(keysets: Iterable<AccountKeyset>): void {
  for (const keyset of keysets) {
    keyset.destroy();
  }
}
