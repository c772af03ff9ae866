/*
 * Chooses where the phrase of a new wallet is read from: the key file for coins that have one,
 * otherwise the open wallet or what the user entered. The live wallet is handed on and stays open.
 */
import type { WalletRecord } from '../../registry/wallet_record';
import { AppLogger } from '../../utils/logger';
import type { ReadyWallet } from '../../wallet/seed_capture_hook';
import { type EngineWalletSecretReader, isKeystoreCoin } from './engine_wallet_secret_reader';
import { SeedCaptured, type SeedCaptureResult } from './seed_capture_result';
import type { WalletSeedReader } from './wallet_seed_reader';

interface SeedReaders {
  readonly secretReader: Pick<EngineWalletSecretReader, 'fromLiveMaterial' | 'readOpenWallet'>;
  readonly seedReader: Pick<WalletSeedReader, 'readKeystore'>;
}

/** The phrase of a wallet that was just created or restored, without closing it. */
export async function readNewWalletSeed(
  { secretReader, seedReader }: SeedReaders,
  wallet: WalletRecord,
  { passphrase, restoreHeight, seedPhrase, wallet: liveWallet }: ReadyWallet,
): Promise<SeedCaptureResult> {
  if (isKeystoreCoin(wallet.coin)) {
    return seedReader.readKeystore(wallet);
  }
  // A scanned wallet can give a phrase that needs no passphrase, so that one is preferred. With
  // `restorePending` the entered phrase and passphrase are sealed together.
  if (passphrase !== '' && !wallet.restorePending) {
    const plain = await secretReader.readOpenWallet(wallet, liveWallet);
    if (plain instanceof SeedCaptured) {
      return plain;
    }
    AppLogger.w(
      `CloudBackup: plain ${wallet.coin.name} phrase unavailable after restore; sealing the phrase as entered.`,
    );
  }
  // Also reached when the plain phrase couldn't be had, so the wallet isn't left without a backup.
  return secretReader.fromLiveMaterial({ wallet, liveWallet, seedPhrase, passphrase, restoreHeight });
}
