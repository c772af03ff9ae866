import type { FileSystem } from '#/platform/files/file_system';
import type { Bip39Phrase } from '../../bip39/bip32_private_key';
import { KeyFile, type KeyFileLocation } from '../../keystore/key_file';

/** The key file of an Ethereum or a Tron wallet. They have the same form; the label names the chain in messages. */
export class EvmKeystore {
  readonly #file: KeyFile;

  constructor(files: FileSystem, label: 'Ethereum' | 'TRON') {
    this.#file = new KeyFile(files, { chain: 'evm', label });
  }

  read(location: KeyFileLocation): Promise<Bip39Phrase> {
    return this.#file.read(location, (payload) => ({
      mnemonic: payload.text('mnemonic'),
      passphrase: payload.textOrNull('passphrase') ?? '',
    }));
  }

  write(location: KeyFileLocation, { mnemonic, passphrase }: Bip39Phrase): Promise<void> {
    return this.#file.write(location, { mnemonic, passphrase });
  }
}
