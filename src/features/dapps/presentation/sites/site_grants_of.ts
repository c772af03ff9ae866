/*
 * Flattens the stored grants, origin by origin and address by address, into a sorted list for one
 * wallet, with permissions in words.
 */
import type { DappGrants } from '#/core/dapps/dapp_permission_store';
import { hostOf } from '#/core/dapps/host_of';
import { DappMessages } from '#/l10n/dapp_messages';

export interface SiteGrant {
  readonly origin: string;
  readonly host: string;
  readonly address: string;
  /** What the site may know, in words. */
  readonly permissions: readonly string[];
}

/** Those of one wallet, by their hosts. */
export function siteGrantsOf(grants: DappGrants, address: string | null): readonly SiteGrant[] {
  // The address stays as stored, so that it can be used to find the grant again. Permissions
  // follow the order of `DappMessages.grants`, and names that it lacks are dropped.
  return [...grants]
    .flatMap(([origin, wallets]) =>
      [...wallets].map(([owner, names]) => ({
        origin,
        host: hostOf(origin),
        address: owner,
        permissions: DappMessages.grants.filter(([name]) => names.includes(name)).map(([, text]) => text),
      })),
    )
    .filter((site) => address !== null && isSameAddress(site.address, address))
    .sort((a, b) => order(a.host, b.host) || order(a.origin, b.origin));
}

/** Ethereum's mixed case is a checksum only. */
function isSameAddress(stored: string, address: string): boolean {
  // Without `0x` the match is exact, as case counts in Base58.
  return stored === address || (stored.startsWith('0x') && stored.toLowerCase() === address.toLowerCase());
}

function order(a: string, b: string): number {
  // Gives 0 for equals, which lets `||` go on to the origin.
  return a < b ? -1 : Number(a > b);
}
