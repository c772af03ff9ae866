import { WalletException } from '../../error/exceptions';
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import { parseWalletAddress } from './parse_wallet_address';
import type { RestoreScan } from './restore_scan';
import type { WalletWorker } from './wallet_worker';

/** The wallet's address, read from the engine once: before a restore's scan, in which it can't be asked. */
export class AddressSnapshot {
  readonly #worker: WalletWorker;
  readonly #restoreScan: RestoreScan;
  #address = '';

  constructor(worker: WalletWorker, restoreScan: RestoreScan) {
    this.#worker = worker;
    this.#restoreScan = restoreScan;
  }

  async take(): Promise<void> {
    try {
      await this.#read();
    } catch (error) {
      AppLogger.w(`ZanoFfiWallet: pre-scan address snapshot unavailable (${errorType(error)}).`);
    }
  }

  async get(): Promise<string> {
    if (this.#address === '') {
      if (this.#restoreScan.isPending) {
        throw new WalletException('Wallet address snapshot is unavailable while recovery scans');
      }
      await this.#read();
    }
    if (this.#address === '') {
      throw new WalletException('Wallet info did not contain an address');
    }
    return this.#address;
  }

  async #read(): Promise<void> {
    this.#address = parseWalletAddress(await this.#worker.getWalletInfo()) ?? '';
  }
}
