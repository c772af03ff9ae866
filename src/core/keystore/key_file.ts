import { type FileSystem, FileSystemError } from '#/platform/files/file_system';
import { WalletException } from '../error/exceptions';
import { isJsonObject, type JsonObject } from '../utils/json_object';
import { JsonRecord } from '../utils/json_record';
import { parseJson } from '../utils/parse_json';
import { isWalletSecretPassword } from './is_wallet_secret_password';
import { migrateKeystoreToV2, writeKeystoreAtomically, writeKeystoreV2 } from './keystore_file';
import { keystoreOpener } from './keystore_opener';
import { sealKeystoreV1 } from './keystore_v1';
import { type KeystoreChain, keystoreNamespaceOf } from './keystore_v2';

export interface KeyFileLocation {
  readonly path: string;
  readonly password: string;
}

export interface KeyFileForm<Keys> {
  readonly chain: KeystoreChain;
  /** Names the chain in messages. */
  readonly label: string;
  /** Reads the payload and throws where it is not as it should be. Only the text of a `WalletException` is told. */
  readonly parse: (payload: JsonRecord) => Keys;
}

/**
 * The encrypted file that has the phrase of a chain's wallet. What lies in it is the chain's own JSON object.
 *
 * A file under a password that the app made is of version 2, any other of version 1, which makes guessing slow.
 */
export class KeyFile<Keys> {
  readonly #files: FileSystem;
  readonly #form: KeyFileForm<Keys>;

  constructor(files: FileSystem, form: KeyFileForm<Keys>) {
    this.#files = files;
    this.#form = form;
  }

  /** All errors are `WalletException`s. One with a cause says that the device didn't give the file, which may be whole. */
  async read({ path, password }: KeyFileLocation): Promise<Keys> {
    const { label, parse } = this.#form;
    const invalid = `${label} wallet file is not a valid keystore`;
    if (!(await orThrow(invalid, () => this.#files.exists(path)))) {
      throw new WalletException(`${label} wallet file not found at "${path}"`);
    }
    const [textAsRead, file] = await orThrow(invalid, async () => {
      const text = await this.#files.readText(path);
      return [text, parseObject(text)];
    });
    const isV1 = file.v === 1;
    const open = await orThrow(invalid, async () => keystoreOpener(file, this.#form.chain));
    const payload = await orThrow(
      `Could not decrypt the ${label} wallet file (wrong password or corrupted file)`,
      () => open(password),
    );
    const content = await orThrow(`${label} wallet file payload is malformed`, async () =>
      parse(new JsonRecord(parseObject(new TextDecoder('utf-8', { fatal: true }).decode(payload)))),
    );
    if (isV1 && isWalletSecretPassword(password)) {
      const sealed = { namespace: this.#namespace, password, payload };
      await migrateKeystoreToV2(this.#files, path, sealed, { coinLabel: label, textAsRead });
    }
    return content;
  }

  async write({ path, password }: KeyFileLocation, content: JsonObject): Promise<void> {
    const payload = new TextEncoder().encode(JSON.stringify(content));
    if (isWalletSecretPassword(password)) {
      await writeKeystoreV2(this.#files, path, { namespace: this.#namespace, password, payload });
    } else {
      const text = await sealKeystoreV1(this.#form.chain, password, payload);
      await writeKeystoreAtomically(this.#files, path, text);
    }
  }

  get #namespace() {
    return keystoreNamespaceOf(this.#form.chain);
  }
}

function parseObject(text: string): JsonObject {
  const json = parseJson(text);
  if (!isJsonObject(json)) {
    throw new TypeError('not a JSON object');
  }
  return json;
}

/** Any other error stays here: it may quote what was read. */
async function orThrow<T>(message: string, step: () => Promise<T>): Promise<T> {
  try {
    return await step();
  } catch (error) {
    if (error instanceof WalletException) {
      throw error;
    }
    const isUnread = error instanceof FileSystemError && error.code !== 'BadEncoding';
    throw new WalletException(message, isUnread ? { cause: error } : {});
  }
}
