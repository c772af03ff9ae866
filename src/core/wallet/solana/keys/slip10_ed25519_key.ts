import { hmac } from '@noble/hashes/hmac.js';
import { sha512 } from '@noble/hashes/sha2.js';

const hardened = 0x80000000;

/**
 * The 32 bytes of the Ed25519 key at the end of a path by SLIP-0010, which knows only hardened steps:
 *
 *     slip10Ed25519Key(seed, "m/44'/501'/0'/0'");
 */
export function slip10Ed25519Key(seed: Uint8Array, path: string): Uint8Array {
  const steps = path.split('/').slice(1);
  let node = hmac(sha512, new TextEncoder().encode('ed25519 seed'), seed);
  for (const step of steps) {
    const index = /^(\d+)'$/.exec(step)?.[1];
    if (index === undefined) {
      throw new RangeError(`${path} has a step that is not hardened`);
    }
    const data = new Uint8Array(37);
    data.set(node.subarray(0, 32), 1);
    new DataView(data.buffer).setUint32(33, Number(index) + hardened);
    node = hmac(sha512, node.subarray(32), data);
  }
  return node.slice(0, 32);
}
