/*
 * Reads and writes the secrets of a Bitcoin wallet through a KeyFile: the phrase, the passphrase
 * and the script type, under the same names both ways.
 */
import type { FileSystem } from '#/platform/files/file_system';
import { KeyFile, type KeyFileLocation } from '../../keystore/key_file';
import { BitcoinScriptType } from './bitcoin_script_type';

export interface BitcoinKeys {
  readonly mnemonic: string;
  readonly passphrase: string;
  readonly scriptType: BitcoinScriptType;
}

/** The key file of a Bitcoin wallet. */
export class BitcoinKeystore {
  readonly #file: KeyFile;

  constructor(files: FileSystem) {
    this.#file = new KeyFile(files, { chain: 'bitcoin', label: 'Bitcoin' });
  }

  read(location: KeyFileLocation): Promise<BitcoinKeys> {
    // A file may lack the last two: no passphrase reads as the empty one, and a missing or unknown
    // script type as bip84. The mnemonic has no such fallback.
    return this.#file.read(location, (payload) => ({
      mnemonic: payload.text('mnemonic'),
      passphrase: payload.textOrNull('passphrase') ?? '',
      scriptType: BitcoinScriptType.parse(payload.textOrNull('scriptType')),
    }));
  }

  write(location: KeyFileLocation, { mnemonic, passphrase, scriptType }: BitcoinKeys): Promise<void> {
    return this.#file.write(location, { mnemonic, passphrase, scriptType });
  }
}
