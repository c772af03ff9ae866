import { createPrivateKey, createPublicKey, diffieHellman, type KeyObject } from 'node:crypto';
import { ed25519 } from '@noble/curves/ed25519.js';
import { isEd25519Point } from '#/core/crypto/is_ed25519_point';
import { keccak256 } from '#/core/crypto/keccak256';
import type { Output, OutputTest } from './read_blocks';

export interface OwnFindings {
  /** Of transactions that have any. */
  readonly places: ReadonlySet<number>;
  /** The highest number of an address that is paid there. */
  readonly address: number;
}

const { Point } = ed25519;
const prime = Point.Fp.ORDER;
const order = Point.Fn.ORDER;
/** The curve's neutral element. */
const neutral = Uint8Array.of(1, ...new Uint8Array(31));
const tagSalt = Buffer.from('view_tag');

/**
 * Finds the outputs that may be a wallet's. That hangs on D = 8aR, where a is the secret view key and R a key of the
 * transaction. It is this product that takes the time, and Node's X25519 is fast at it. That one knows a single coordinate
 * of a point, which D and -D share, so both are tried. What is odd counts as the wallet's: it looks for itself.
 */
export class OwnOutputs {
  readonly #viewKey: KeyObject;
  readonly #secret: Uint8Array;
  /** With the numbers of their addresses. */
  #spendKeys: ReadonlyMap<string, number> = new Map();
  readonly #neutralTags: number[] = [];

  constructor(viewKey: Uint8Array) {
    this.#secret = viewKey;
    this.#viewKey = x25519KeyOf(viewKey);
  }

  /** The public spend keys of account 0's addresses from one number on. */
  spendKeys(mainKey: string, from: number, count: number): string[] {
    return spendKeysOf(this.#secret, mainKey, from, count);
  }

  /** The public spend keys of all addresses that are looked out for, from number 0 on. */
  watch(spendKeys: readonly string[]): void {
    this.#spendKeys = new Map(spendKeys.map((key, address) => [key, address]));
  }

  find(tests: readonly OutputTest[]): OwnFindings {
    const places = new Set<number>();
    let highest = 0;
    const products = this.#multiply(tests.map(({ key }) => key));
    tests.forEach((test, index) => {
      const product = products[index];
      if (!product) {
        places.add(test.place);
        return;
      }
      let isSound: boolean | null = null;
      const hasPoint = () => {
        isSound ??= isEd25519Point(test.key);
        return isSound;
      };
      // Each of them counts: the last may be the one with the highest address.
      for (const output of test.outputs) {
        const address = this.#addressOf(output, product, hasPoint);
        if (address !== null) {
          places.add(test.place);
          highest = Math.max(highest, address);
        }
      }
    });
    return { places, address: highest };
  }

  /** D or -D for each key, or null for one that is odd. */
  #multiply(keys: readonly Uint8Array[]): (Uint8Array | null)[] {
    // Between y of this curve and u of the one of X25519: u = (1 + y) / (1 - y), y = (u - 1) / (u + 1).
    const ys = keys.map((key) => numberOf(key) & (2n ** 255n - 1n));
    const inverses = invertAll(ys.map((y) => 1n - y));
    const us = ys.map((y, index) => (y < prime ? this.#multiplyOne((1n + y) * (inverses[index] ?? 0n)) : 0n));
    const backs = invertAll(us.map((u) => u + 1n));
    return us.map((u, index) => (u === 0n ? null : bytesOf((u + prime - 1n) * (backs[index] ?? 0n))));
  }

  /** 0 for a point that has no product but the neutral element. */
  #multiplyOne(u: bigint): bigint {
    try {
      const x = bytesOf(u).toString('base64url');
      const publicKey = createPublicKey({ key: { kty: 'OKP', crv: 'X25519', x }, format: 'jwk' });
      return numberOf(diffieHellman({ privateKey: this.#viewKey, publicKey }));
    } catch {
      return 0n;
    }
  }

  /**
   * Null: the output is not the wallet's. One that is odd counts as paid to address 0. `hasPoint`: whether the key of the
   * transaction is one, which takes long to tell.
   */
  #addressOf({ index, key, tag }: Output, product: Uint8Array, hasPoint: () => boolean): number | null {
    const owner = this.#ownerOf(key, index);
    // With a key that is no point, the library takes the neutral element for D.
    this.#neutralTags[index] ??= tagOf(neutral, index);
    if ((tag === null || tag === this.#neutralTags[index]) && !hasPoint()) {
      return owner(neutral) ?? 0;
    }
    for (const sign of [0, 128]) {
      product[31] = ((product[31] ?? 0) & 127) | sign;
      const address = tag === null || tag === tagOf(product, index) ? owner(product) : null;
      if (address !== null) {
        return address;
      }
    }
    return null;
  }

  /** For D, of which several may be tried. */
  #ownerOf(key: Uint8Array, index: number): (product: Uint8Array) => number | null {
    let point: ReturnType<typeof Point.fromBytes> | null = null;
    return (product) => {
      try {
        point ??= Point.fromBytes(key, true);
        const spendKey = point.subtract(multipleOfBase([product, varint(index)]));
        return this.#spendKeys.get(spendKey.toHex()) ?? null;
      } catch {
        return 0;
      }
    };
  }
}

function spendKeysOf(viewKey: Uint8Array, mainKey: string, from: number, count: number): string[] {
  const main = Point.fromHex(mainKey);
  return Array.from({ length: count }, (_, each) => {
    const place = Buffer.alloc(8);
    place.writeUInt32LE(from + each, 4);
    return from + each === 0
      ? mainKey
      : main.add(multipleOfBase([Buffer.from('SubAddr\0'), viewKey, place])).toHex();
  });
}

function multipleOfBase(hashed: readonly Uint8Array[]) {
  return Point.BASE.multiplyUnsafe(numberOf(keccak256(Buffer.concat(hashed))) % order);
}

/** Of an output's place it is the first byte that tells most others that they are not meant. */
function tagOf(product: Uint8Array, index: number): number {
  const input = new Uint8Array(41);
  input.set(tagSalt);
  input.set(product, 8);
  input[40] = index;
  return keccak256(index < 128 ? input : Buffer.concat([tagSalt, product, varint(index)]))[0] ?? 0;
}

function varint(value: number): Uint8Array {
  return value < 128 ? Uint8Array.of(value) : Uint8Array.of((value % 128) | 128, ...varint(value >>> 7));
}

/**
 * X25519 sets the highest bit of its number and clears the lowest three. 8a has that form already or, for the other half
 * of all keys, -8a.
 */
function x25519KeyOf(viewKey: Uint8Array): KeyObject {
  const a = numberOf(viewKey);
  const half = 2n ** 251n;
  const key = Buffer.concat([
    Buffer.from('302e020100300506032b656e04220420', 'hex'),
    bytesOf(8n * (a >= half ? a : order - a), 2n ** 256n),
  ]);
  return createPrivateKey({ key, format: 'der', type: 'pkcs8' });
}

/** All inverses for little more than the price of one. That of 0 is 0. */
function invertAll(numbers: readonly bigint[]): bigint[] {
  const values = numbers.map((number) => number % prime);
  const products: bigint[] = [];
  let product = 1n;
  for (const value of values) {
    products.push(product);
    product = value === 0n ? product : (product * value) % prime;
  }
  let inverse = Point.Fp.inv(Point.Fp.create(product));
  for (let index = values.length - 1; index >= 0; index -= 1) {
    const value = values[index] ?? 0n;
    products[index] = value === 0n ? 0n : (inverse * (products[index] ?? 0n)) % prime;
    inverse = value === 0n ? inverse : (inverse * value) % prime;
  }
  return products;
}

/** The lowest byte comes first. */
function numberOf(bytes: Uint8Array): bigint {
  const view = new DataView(bytes.buffer, bytes.byteOffset, 32);
  const part = (index: number) => view.getBigUint64(8 * index, true) << BigInt(64 * index);
  return part(0) | part(1) | part(2) | part(3);
}

function bytesOf(value: bigint, modulus = prime): Buffer {
  const bytes = Buffer.alloc(32);
  const rest = ((value % modulus) + modulus) % modulus;
  for (let index = 0; index < 4; index += 1) {
    bytes.writeBigUInt64LE(BigInt.asUintN(64, rest >> BigInt(64 * index)), 8 * index);
  }
  return bytes;
}
