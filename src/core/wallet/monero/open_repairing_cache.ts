import type { FileSystem } from '#/platform/files/file_system';
import { MoneroWalletFilesDamagedException, WalletException } from '../../error/exceptions';
import { AppLogger } from '../../utils/logger';
import { answerWithin } from '../engine/answer_within';
import type { WalletLocation } from '../lifecycle_wallet';
import type { MoneroApi } from './monero_api';
import { isMoneroCacheDamage, isMoneroKeysFileDamage } from './monero_damage';
import { quarantineMoneroCache } from './quarantine_monero_cache';
import { walletError } from './wallet_error';
import { walletInTime } from './wallet_in_time';

const discardLimitMs = 5_000;

type WalletFile = Pick<WalletLocation, 'path' | 'password'>;

/** Opens a wallet, from its keys alone when its cache is damaged. Gives its handle. */
export async function openRepairingCache(
  api: MoneroApi,
  files: FileSystem,
  file: WalletFile,
): Promise<number> {
  const first = await open(api, file);
  if (first.error === null) {
    return first.wallet;
  }
  await discard(api, first.wallet);
  await moveDamagedCache(files, file.path, first.error);
  const second = await open(api, file);
  if (second.error !== null) {
    throw openError(`Monero open failed after a cache rebuild: ${second.error}`, second.error);
  }
  await storeRebuiltCache(api, second.wallet);
  const height = await api.call('getRefreshFromBlockHeight', second.wallet);
  AppLogger.i(`Monero open: cache rebuilt; rescanning from height ${height}`);
  return second.wallet;
}

async function open(api: MoneroApi, { path, password }: WalletFile) {
  const wallet = await walletInTime(api.call('openWallet', path, password), 'open');
  return { wallet, error: await walletError(api, wallet) };
}

/** Throws unless a cache was damaged and has been moved. */
async function moveDamagedCache(files: FileSystem, path: string, error: string): Promise<void> {
  if (isMoneroKeysFileDamage(error) || !isMoneroCacheDamage(error)) {
    throw openError(`Monero open failed: ${error}`, error);
  }
  if (!(await quarantineMoneroCache(files, path))) {
    throw new MoneroWalletFilesDamagedException(
      `Monero open failed: ${error} (no cache to rebuild, or the keys file is missing)`,
    );
  }
  AppLogger.w(
    `Monero open: wallet cache unreadable (${error}); moved it aside and rebuilding it from the keys file`,
  );
}

function openError(message: string, error: string): WalletException {
  return isMoneroKeysFileDamage(error)
    ? new MoneroWalletFilesDamagedException(message)
    : new WalletException(message);
}

/** So that the engine has let go of the files before they are moved. */
async function discard(api: MoneroApi, wallet: number): Promise<void> {
  try {
    await answerWithin(api.call('closeWallet', wallet), discardLimitMs);
  } catch (error) {
    AppLogger.w(`Monero: could not free a failed wallet handle (${error})`);
  }
}

async function storeRebuiltCache(api: MoneroApi, wallet: number): Promise<void> {
  try {
    if (!(await api.call('store', wallet))) {
      AppLogger.w('Monero open: the engine did not store the rebuilt cache');
    }
  } catch (error) {
    AppLogger.w(`Monero open: could not store the rebuilt cache (${error})`);
  }
}
