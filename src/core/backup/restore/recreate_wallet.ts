/*
 * Turns one seed record of a backup into a wallet on this device. `recreateWallet` checks the
 * derivation, hands the phrase with its name, height and expected address to the detached
 * restorer, and maps what comes back to `WalletRecreated` or `WalletRecreationFailed`. Errors
 * thrown by the check or the restorer become failures too, so one bad record needn't end a run
 * over several seeds.
 */
import { CoinType } from '../../coins/coin_type';
import {
  DetachedRestoreDone,
  DetachedRestoreFailed,
  type DetachedRestoreOutcome,
  type DetachedWalletRestorer,
} from '../../lifecycle/add/detached_wallet_restorer';
import type { WalletRegistry } from '../../registry/wallet_registry';
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import { CoinBackupAdapter } from '../format/coins/coin_backup_adapter';
import type { SeedRecord } from '../format/seeds/seed_record';
import { WalletRecreated, WalletRecreationFailed } from './wallet_recreation';

export interface RecreationServices {
  readonly restorer: DetachedWalletRestorer;
  readonly registry: WalletRegistry;
}

interface NewWallet {
  readonly walletId: string;
  /** Becomes the app's PIN when there is none. */
  readonly pin: string | null;
}

/** Makes the wallet of a phrase. Works while the engines are lent out. */
export async function recreateWallet(
  { registry, restorer }: RecreationServices,
  seed: SeedRecord,
  { pin, walletId }: NewWallet,
): Promise<WalletRecreated | WalletRecreationFailed> {
  const who = `CloudRestore: ${describeSeed(seed)}`;
  const coin = CoinType[seed.coin];
  try {
    CoinBackupAdapter.forCoin(seed.coin).validateDerivation(seed.derivation);
  } catch (error) {
    // Only a `RangeError` with a message is quoted. Another error gives false and an empty message
    // gives '', and `||` replaces both.
    return new WalletRecreationFailed({
      message: (error instanceof RangeError && error.message) || 'unknown derivation',
    });
  }
  let outcome: DetachedRestoreOutcome;
  try {
    outcome = await restorer.restoreDetached({
      coin,
      walletId,
      seedPhrase: seed.secret.seed,
      passphrase: seed.secret.passphrase,
      displayName: displayNameFor(seed, coin, registry),
      nameSetByUser: seed.nameSetByUser,
      createdAt: seed.createdAtMs,
      expectedAddress: seed.expectedAddress,
      restoreHeight: scansFromHeight(seed) ? seed.restoreHeight : null,
      derivation: seed.derivation,
      pin,
    });
  } catch (error) {
    // The reason is logged below and returned to the caller, so it carries the error's type and
    // not its message.
    outcome = new DetachedRestoreFailed({ reason: `Restore failed (${errorType(error)}).` });
  }
  if (outcome instanceof DetachedRestoreDone) {
    AppLogger.i(`CloudRestore: ${seed.coin} wallet restored as "${outcome.walletId}".`);
    return new WalletRecreated({ walletId: outcome.walletId });
  }
  if (outcome instanceof DetachedRestoreFailed) {
    AppLogger.w(`${who} failed — ${outcome.reason}`);
    return new WalletRecreationFailed({ message: outcome.reason });
  }
  // Every outcome that is neither done nor failed ends here, so a further kind added to the union
  // would be reported as a different wallet.
  const message = 'restores to a different wallet';
  AppLogger.w(`${who} ${message}.`);
  return new WalletRecreationFailed({ message });
}

/** For the log. */
export function describeSeed({ coin, fingerprint }: SeedRecord): string {
  // A fingerprint of 16 characters is shown whole, one of 17 as its first 16 and an ellipsis.
  return `${coin} seed ${fingerprint.length < 17 ? fingerprint : `${fingerprint.slice(0, 16)}…`}`;
}

/**
 * For other coins the restorer gets null, even if the record holds a height.
 */
function scansFromHeight({ coin }: SeedRecord): boolean {
  return coin === 'monero' || coin === 'zcash';
}

/** A name that only the other device had made up gives way to the wallets that are here. */
function displayNameFor(
  { displayName, nameSetByUser }: SeedRecord,
  coin: CoinType,
  registry: WalletRegistry,
): string {
  // The comparison is exact, so "Main" and "main" don't clash. A name set by the user is kept even
  // when it is taken.
  const isTaken = registry.all.some((wallet) => wallet.displayName === displayName);
  return isTaken && !nameSetByUser ? registry.suggestDisplayName(coin) : displayName;
}
