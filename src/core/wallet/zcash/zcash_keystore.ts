import type { FileSystem } from '#/platform/files/file_system';
import { WalletException } from '../../error/exceptions';
import { KeyFile, type KeyFileLocation } from '../../keystore/key_file';
import type { ZcashAccountPhrase } from './keys/derive_zcash_account';

export interface ZcashKeys extends ZcashAccountPhrase {
  /** Other versions can derive keys in a way that this one doesn't know. */
  readonly useQsk: boolean;
  /** Nothing below it belongs to the wallet. */
  readonly birthdayHeight: number;
  /** Empty when the file doesn't say. */
  readonly unifiedAddress: string;
}

const network = 'mainnet';

/** The key file of a Zcash wallet. */
export class ZcashKeystore {
  readonly #file: KeyFile;

  constructor(files: FileSystem) {
    this.#file = new KeyFile(files, { chain: 'zcash', label: 'Zcash' });
  }

  async read(location: KeyFileLocation): Promise<ZcashKeys> {
    const { keys, ownNetwork } = await this.#file.read(location, (payload) => ({
      ownNetwork: payload.textOrNull('network') ?? network,
      keys: {
        mnemonic: payload.text('mnemonic'),
        passphrase: payload.textOrNull('passphrase') ?? '',
        accountIndex: payload.integerOrNull('accountIndex') ?? 0,
        useQsk: payload.flagOrNull('useQsk') ?? false,
        birthdayHeight: payload.integer('birthdayHeight'),
        unifiedAddress: payload.textOrNull('ua0') ?? '',
      },
    }));
    if (ownNetwork !== network) {
      throw new WalletException(
        `This Zcash wallet was created for ${ownNetwork}; this build targets ${network}`,
      );
    }
    return keys;
  }

  write(location: KeyFileLocation, keys: ZcashKeys): Promise<void> {
    const { accountIndex, birthdayHeight, mnemonic, passphrase, unifiedAddress, useQsk } = keys;
    return this.#file.write(location, {
      mnemonic,
      passphrase,
      accountIndex,
      useQsk,
      birthdayHeight,
      network,
      ua0: unifiedAddress,
    });
  }
}
