import {
  constants,
  createDecipheriv,
  generateKeyPairSync,
  type KeyPairKeyObjectResult,
  privateDecrypt,
} from 'node:crypto';
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { parseJsonOrNull } from '#/core/utils/parse_json_or_null';

const version = 0x11;
const nonceEnd = 13;
const tagLength = 16;

/** Opens the notes that wallets seal for the bridge. */
export class NoteKeys {
  #made: KeyPairKeyObjectResult | null = null;

  /** New for each start, so that none lies in the code, and only when somebody asks: it takes a while. */
  get #keys(): KeyPairKeyObjectResult {
    this.#made ??= generateKeyPairSync('rsa', { modulusLength: 2048 });
    return this.#made;
  }

  /** In base64, as the bridge publishes it. */
  get publicKey(): string {
    return this.#keys.publicKey.export({ type: 'spki', format: 'der' }).toString('base64');
  }

  /** Null for what was sealed for somebody else, or is no note at all. */
  open(envelope: Uint8Array): JsonObject | null {
    const { asymmetricKeyDetails: { modulusLength = 0 } = {} } = this.#keys.publicKey;
    const keyEnd = nonceEnd + modulusLength / 8;
    if (envelope[0] !== version || envelope.length < keyEnd + tagLength) {
      return null;
    }
    try {
      const options = {
        key: this.#keys.privateKey,
        padding: constants.RSA_PKCS1_OAEP_PADDING,
        oaepHash: 'sha256',
      };
      const key = privateDecrypt(options, envelope.subarray(nonceEnd, keyEnd));
      const decipher = createDecipheriv('aes-256-gcm', key, envelope.subarray(1, nonceEnd));
      decipher.setAuthTag(envelope.subarray(-tagLength));
      const text = decipher.update(envelope.subarray(keyEnd, -tagLength));
      const note = parseJsonOrNull(Buffer.concat([text, decipher.final()]).toString());
      return isJsonObject(note) ? note : null;
    } catch {
      return null;
    }
  }
}
