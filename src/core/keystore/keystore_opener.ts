import type { JsonObject } from '../utils/json_object';
import { decryptKeystoreV1, parseKeystoreV1 } from './keystore_v1';
import { decryptKeystoreV2, type KeystoreChain, keystoreNamespaceOf, parseKeystoreV2 } from './keystore_v2';

/**
 * Gives what opens a key file of either version with a password. Throws when it is none; the opener throws when the password
 * or chain is another one, or the file is damaged.
 */
export function keystoreOpener(
  file: JsonObject,
  chain: KeystoreChain,
): (password: string) => Promise<Uint8Array> {
  if (file.v === 1) {
    const keystore = parseKeystoreV1(file);
    return (password) => decryptKeystoreV1(keystore, chain, password);
  }
  const keystore = parseKeystoreV2(file);
  return (password) => decryptKeystoreV2(keystore, keystoreNamespaceOf(chain), password);
}
