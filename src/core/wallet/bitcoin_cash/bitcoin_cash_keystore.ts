import type { FileSystem } from '#/platform/files/file_system';
import { KeyFile, type KeyFileLocation } from '../../keystore/key_file';
import { BitcoinCashPath } from './bitcoin_cash_path';

export interface BitcoinCashKeys {
  readonly mnemonic: string;
  readonly passphrase: string;
  readonly path: BitcoinCashPath;
}

/** The key file of a Bitcoin Cash wallet. */
export class BitcoinCashKeystore {
  readonly #file: KeyFile;

  constructor(files: FileSystem) {
    this.#file = new KeyFile(files, { chain: 'bitcoin-cash', label: 'Bitcoin Cash' });
  }

  read(location: KeyFileLocation): Promise<BitcoinCashKeys> {
    return this.#file.read(location, (payload) => ({
      mnemonic: payload.text('mnemonic'),
      passphrase: payload.textOrNull('passphrase') ?? '',
      path: BitcoinCashPath.parse(payload.textOrNull('path')),
    }));
  }

  write(location: KeyFileLocation, { mnemonic, passphrase, path }: BitcoinCashKeys): Promise<void> {
    return this.#file.write(location, { mnemonic, passphrase, path });
  }
}
