/*
 * Guards to call before work with the cloud account: each returns nothing when all is well and
 * otherwise throws a CloudStoreException whose kind tells callers how to react.
 */
import type { CloudAccountAvailability, CloudAccountStatus } from '../transport/cloud_account_status';
import { cloudProviderNames } from '../transport/cloud_provider';
import { type CloudStoreErrorKind, CloudStoreException } from '../transport/cloud_store_exception';
import { accountKeyFor } from './account_key';

/**
 * The Record type demands an entry for each availability, so a new one doesn't compile until it
 * has a kind here.
 */
const kinds: Readonly<Record<CloudAccountAvailability, CloudStoreErrorKind>> = {
  // Without the account's id.
  available: 'unknown',
  noAccount: 'noAccount',
  restricted: 'restricted',
  wrongPassword: 'wrongPassword',
  temporarilyUnavailable: 'offline',
  couldNotDetermine: 'offline',
  unsupported: 'unsupported',
};

export function refuseUnavailable({ isAvailable, status }: CloudAccountStatus): void {
  // Asks `isAvailable` and not the status, because an account can be 'available' and still lack
  // its id.
  if (!isAvailable) {
    throw new CloudStoreException(kinds[status], `provider account ${status}`);
  }
}

/** `accountKey` is that of the account with which the backup was switched on, if any. */
export function refuseOtherAccount(status: CloudAccountStatus, accountKey: string | null): void {
  // Null means there is no account to compare with, so any account passes.
  if (accountKey !== null && accountKey !== accountKeyFor(status)) {
    const provider = cloudProviderNames[status.provider];
    throw new CloudStoreException(
      'accountChanged',
      `the signed-in ${provider} account is not the one backups were enabled with`,
    );
  }
}

/**
 * Uses the kind of an unreachable provider, so the error doesn't tell that a decoy is loaded.
 */
export function refuseWithoutRealProfile(decoyLoaded: () => boolean): void {
  if (decoyLoaded()) {
    throw new CloudStoreException('offline', 'the provider could not be reached');
  }
}
