import type { Device } from '#/platform/device';
import { addressRules } from '../../address/address_rules';
import { sameAddress } from '../../address/same_address';
import type { CoinName } from '../../coins/coin_type';
import { KeyFile, type KeyFileLocation } from '../../keystore/key_file';
import type { KeyFileKind } from '../../keystore/wallet_keys';
import type { WalletRecord } from '../../registry/wallet_record';
import { stillRecovering } from './capture_errors';
import { capturedRecord } from './captured_record';
import { SeedCaptured, SeedCaptureFailed, type SeedCaptureResult, SeedSkipped } from './seed_capture_result';

/** Their wallets go on to the next address after a payment, so the list needn't have the first one. */
const coinsWithManyAddresses: ReadonlySet<CoinName> = new Set<CoinName>(['bitcoin', 'bitcoinCash']);

/** Reads the phrase from a key file, and compares the address that it leads to with those that are known. */
export async function readKeystoreSeed(
  { files, jobs }: Pick<Device, 'files' | 'jobs'>,
  kind: KeyFileKind,
  wallet: WalletRecord,
  location: KeyFileLocation,
): Promise<SeedCaptureResult> {
  const coin = wallet.coin.name;
  const keys = await new KeyFile(files, kind).read(location);
  if (keys.mnemonic.trim() === '') {
    return new SeedSkipped({ reason: 'noSeed' });
  }
  if (keys.derivation.useQsk === true) {
    return failed('wallet uses a Zcash key derivation this version cannot verify');
  }
  if (keys.isPresumed) {
    return stillRecovering; // Another phone would take the derivation for certain.
  }
  const address = await kind.firstAddress(keys, jobs);
  const rules = await addressRules[coin]();
  if (keys.address && !sameAddress(rules, address, keys.address)) {
    return failed('keystore derives a different account than it was created with');
  }
  const listed = coinsWithManyAddresses.has(coin) ? null : wallet.receiveAddress;
  if (listed && !sameAddress(rules, address, listed)) {
    return failed('keystore derives a different account than the wallet uses');
  }
  return new SeedCaptured({
    record: capturedRecord(wallet, keys, address),
    verified: Boolean(keys.address || listed),
  });
}

function failed(message: string): SeedCaptureFailed {
  return new SeedCaptureFailed({ message, transient: false });
}
