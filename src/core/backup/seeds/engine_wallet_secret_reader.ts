import { chainCapabilities } from '#/config/chain_capabilities';
import type { Device } from '#/platform/device';
import { token } from '#/toolkit/locator';
import type { CoinType } from '../../coins/coin_type';
import { WalletException } from '../../error/exceptions';
import type { KeyFileLocation } from '../../keystore/key_file';
import { keyFiles } from '../../lifecycle/key_files';
import type { WalletRecord } from '../../registry/wallet_record';
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import { capabilityOf } from '../../wallet/capability_of';
import type { LifecycleWallet } from '../../wallet/lifecycle_wallet';
import type { WalletKeyMaterial } from '../../wallet/wallet_key_material';
import { captureFailure, describeCaptureError, stillRecovering } from './capture_errors';
import { capturedRecord } from './captured_record';
import { readKeystoreSeed } from './read_keystore_seed';
import { SeedCaptured, type SeedCaptureResult, SeedSkipped } from './seed_capture_result';

/** A phrase that is at hand, with the wallet that it belongs to. */
interface LiveMaterial {
  readonly wallet: WalletRecord;
  readonly liveWallet: LifecycleWallet;
  readonly seedPhrase: string;
  readonly passphrase: string;
  readonly restoreHeight?: number | null;
}

/** Whether closed wallets of the chain have their phrase in a key file. The others' engines have it. */
export function isKeystoreCoin({ name }: CoinType): boolean {
  return keyFiles[name] !== null;
}

/**
 * Reads the phrase of a wallet and makes the backup's record of it. Whatever goes wrong is a result; only a wallet that is
 * read in the way of other chains throws.
 */
export class EngineWalletSecretReader {
  readonly #device: Pick<Device, 'files' | 'jobs'>;

  constructor(device: Pick<Device, 'files' | 'jobs'>) {
    this.#device = device;
  }

  /** For chains with key files, whether the wallet is open or not. */
  async readKeystore(wallet: WalletRecord, location: KeyFileLocation): Promise<SeedCaptureResult> {
    const loadKind = keyFiles[wallet.coin.name];
    if (!loadKind) {
      throw new RangeError(`${wallet.coin.name} keeps its seed in the engine; use readOpenWallet`);
    }
    return orFailure(wallet, async () => readKeystoreSeed(this.#device, await loadKind(), wallet, location));
  }

  /**
   * For chains whose engine has the phrase. It gives the one that needs no passphrase, whatever the wallet was restored
   * with.
   */
  async readOpenWallet(wallet: WalletRecord, liveWallet: LifecycleWallet): Promise<SeedCaptureResult> {
    requireEngine(wallet);
    return orFailure(wallet, async () => {
      const material = await keyMaterialOf(liveWallet);
      if (material?.isWatchOnly) {
        return new SeedSkipped({ reason: 'watchOnly' });
      }
      if (!material?.seed && liveWallet.isRestoreScanActive) {
        return stillRecovering;
      }
      const seedPhrase = material?.seed || (await liveWallet.getRestoreInfo(''));
      return seedPhrase.trim() === ''
        ? new SeedSkipped({ reason: 'noSeed' })
        : this.fromLiveMaterial({ wallet, liveWallet, seedPhrase, passphrase: '' });
    });
  }

  /** The same with a phrase that is at hand already. Nothing proves it here. */
  async fromLiveMaterial(material: LiveMaterial): Promise<SeedCaptureResult> {
    const { liveWallet, passphrase, seedPhrase: mnemonic, wallet } = material;
    requireEngine(wallet);
    return orFailure(wallet, async () => {
      const address = await addressOf(wallet, liveWallet);
      const restoreHeight = await restoreHeightOf(liveWallet, material.restoreHeight ?? undefined);
      const keys = { mnemonic, passphrase, derivation: {}, restoreHeight };
      return new SeedCaptured({ record: capturedRecord(wallet, keys, address), verified: false });
    });
  }
}

export const walletSecretReaderToken = token<EngineWalletSecretReader>('EngineWalletSecretReader');

function requireEngine({ coin }: WalletRecord): void {
  if (isKeystoreCoin(coin)) {
    throw new RangeError(`${coin.name} keeps its seed in a keystore; use readKeystore`);
  }
}

async function orFailure(
  { coin }: WalletRecord,
  read: () => Promise<SeedCaptureResult>,
): Promise<SeedCaptureResult> {
  try {
    return await read();
  } catch (error) {
    AppLogger.w(`Seed capture (${coin.name}) failed: ${describeCaptureError(error)}`);
    return captureFailure(error);
  }
}

/** Null when the engine doesn't tell: it may still tell the phrase alone. */
async function keyMaterialOf(wallet: LifecycleWallet): Promise<WalletKeyMaterial | null> {
  try {
    return await wallet.getKeyMaterial();
  } catch (error) {
    if (error instanceof WalletException) {
      AppLogger.i(
        `Seed capture (${wallet.coin.name}): key material unavailable (${errorType(error)}); reading the seed alone`,
      );
      return null;
    }
    throw error;
  }
}

async function addressOf({ coin, receiveAddress }: WalletRecord, wallet: LifecycleWallet): Promise<string> {
  try {
    return await wallet.getAddress();
  } catch (error) {
    if (error instanceof WalletException && receiveAddress) {
      AppLogger.i(
        `Seed capture (${coin.name}): live address unavailable; using the registry's recorded address`,
      );
      return receiveAddress;
    }
    throw error;
  }
}

/** The wallet knows better than `given` from where it scans. */
async function restoreHeightOf(wallet: LifecycleWallet, given?: number): Promise<number | undefined> {
  const { name } = wallet.coin;
  if (!chainCapabilities[name].restoreHeight) {
    return undefined;
  }
  try {
    return (await capabilityOf(wallet, 'RestoreHeightOps')?.restoreHeight()) ?? given;
  } catch (error) {
    AppLogger.w(`${name} restore height unavailable (${errorType(error)}); recording ${given ?? 'none'}`);
    return given;
  }
}
