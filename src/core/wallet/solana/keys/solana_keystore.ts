import type { FileSystem } from '#/platform/files/file_system';
import { WalletException } from '../../../error/exceptions';
import { isWalletSecretPassword } from '../../../keystore/is_wallet_secret_password';
import { KeyFile, type KeyFileLocation } from '../../../keystore/key_file';
import type { SolanaAccountPhrase } from './solana_keys';
import { SolanaPath } from './solana_path';

/** The key file of a Solana wallet. The chain came late, so none lies under a password that people choose. */
export class SolanaKeystore {
  readonly #file: KeyFile;

  constructor(files: FileSystem) {
    this.#file = new KeyFile(files, { chain: 'solana', label: 'Solana' });
  }

  read(location: KeyFileLocation): Promise<SolanaAccountPhrase> {
    return this.#file.read(location, (payload) => ({
      mnemonic: payload.text('mnemonic'),
      passphrase: payload.textOrNull('passphrase') ?? '',
      path: SolanaPath.parse(payload.textOrNull('path')),
    }));
  }

  async write(location: KeyFileLocation, { mnemonic, passphrase, path }: SolanaAccountPhrase): Promise<void> {
    if (!isWalletSecretPassword(location.password)) {
      throw new WalletException('A Solana wallet file is sealed only with a per-wallet random password');
    }
    await this.#file.write(location, { mnemonic, passphrase, path });
  }
}
