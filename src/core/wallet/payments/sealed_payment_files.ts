import type { FileSystem } from '#/platform/files/file_system';
import { isWalletSecretPassword } from '../../keystore/is_wallet_secret_password';
import { keystoreOpener } from '../../keystore/keystore_opener';
import { sealKeystoreV1 } from '../../keystore/keystore_v1';
import {
  deriveKeystoreKeyV2,
  keystoreNamespaceOf,
  newKeystoreV2Salt,
  sealKeystoreV2,
} from '../../keystore/keystore_v2';
import type { JsonObject } from '../../utils/json_object';
import { parseJson } from '../../utils/parse_json';
import type { PaymentFiles } from './payment_file';

const chain = 'payments';
const namespace = keystoreNamespaceOf(chain);

/** For chains on which nobody else learns who was paid: only the wallet's password opens what is written. */
export class SealedPaymentFiles implements PaymentFiles {
  readonly #files: FileSystem;
  readonly #password: string;

  constructor(files: FileSystem, password: string) {
    this.#files = files;
    this.#password = password;
  }

  exists(path: string): Promise<boolean> {
    return this.#files.exists(path);
  }

  async readText(path: string): Promise<string> {
    const sealed = parseJson(await this.#files.readText(path)) as JsonObject;
    return new TextDecoder().decode(await keystoreOpener(sealed, chain)(this.#password));
  }

  async writeText(path: string, text: string): Promise<void> {
    await this.#files.writeText(path, await this.#seal(new TextEncoder().encode(text)));
  }

  /** A password that a person has chosen needs a slow hash. */
  async #seal(bytes: Uint8Array): Promise<string> {
    if (!isWalletSecretPassword(this.#password)) {
      return sealKeystoreV1(chain, this.#password, bytes);
    }
    const salt = newKeystoreV2Salt();
    return sealKeystoreV2(namespace, await deriveKeystoreKeyV2(this.#password, salt, namespace), bytes, salt);
  }
}
