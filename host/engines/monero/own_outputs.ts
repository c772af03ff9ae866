import { keccak256 } from '#/core/crypto/keccak256';
import { type Factor, factorOf, PointVectors } from './point_vectors';
import type { OutputTest } from './read_blocks';

export interface OwnFindings {
  /** Of transactions that have any. */
  readonly places: ReadonlySet<number>;
  /** The highest number of an address that is paid there. */
  readonly address: number;
}

/** Of the curve's base. */
const order = 2n ** 252n + 27742317777372353535851937790883648493n;
/** The curve's neutral element. */
const neutral = Buffer.alloc(32).fill(1, 0, 1);
const tagSalt = Buffer.from('view_tag');
/** One for all, as it takes 1.3 MB. */
let vectors: PointVectors | null = null;

/**
 * Finds the outputs that may be a wallet's. That hangs on D = 8aR, where a is the secret view key and R a key of the
 * transaction. What is odd counts as the wallet's: it looks for itself.
 */
export class OwnOutputs {
  readonly #viewKey: Uint8Array;
  readonly #points: PointVectors;
  /** 8a */
  readonly #factor: Factor;
  /** With the numbers of their addresses. */
  #spendKeys: ReadonlyMap<string, number> = new Map();

  constructor(viewKey: Uint8Array) {
    vectors ??= new PointVectors();
    this.#points = vectors;
    this.#viewKey = viewKey;
    this.#factor = factorOf(8n * numberOf(viewKey));
  }

  /** The public spend keys of account 0's addresses from one number on. */
  spendKeys(mainKey: string, from: number, count: number): string[] {
    const main = Buffer.from(mainKey, 'hex');
    const factors = Array.from({ length: count }, (_, each) => {
      const place = Buffer.alloc(8);
      place.writeUInt32LE(from + each, 4);
      const factor = keccak256(Buffer.concat([Buffer.from('SubAddr\0'), this.#viewKey, place]));
      // What is taken away here has to be added.
      return from + each === 0 ? new Uint8Array(32) : bytesOf(order - (numberOf(factor) % order));
    });
    return this.#points
      .subtractMultiplesOfBase(
        factors.map(() => main),
        factors,
      )
      .map(hexOf);
  }

  /** The public spend keys of all addresses that are looked out for, from number 0 on. */
  watch(spendKeys: readonly string[]): void {
    this.#spendKeys = new Map(spendKeys.map((key, address) => [key, address]));
  }

  find(tests: readonly OutputTest[]): OwnFindings {
    const products = this.#points.multiply(
      tests.map(({ key }) => key),
      this.#factor,
    );
    const suspects = tests.flatMap(({ place, outputs }, test) => {
      const product = products[test] ?? neutral;
      return outputs
        .filter(({ tag, index }) => tag === null || tag === tagOf(product, index))
        .map(({ key, index }) => ({
          place,
          key,
          factor: keccak256(Buffer.concat([product, varint(index)])),
        }));
    });
    const owners = this.#points.subtractMultiplesOfBase(
      suspects.map(({ key }) => key),
      suspects.map(({ factor }) => factor),
    );
    const odd = tests.filter((_, test) => neutral.equals(products[test] ?? neutral));
    const places = new Set(odd.map(({ place }) => place));
    let highest = 0;
    // Each of them counts: the last may be the one with the highest address.
    suspects.forEach(({ place }, index) => {
      const owner = owners[index];
      const address = owner ? this.#spendKeys.get(hexOf(owner)) : 0;
      if (address !== undefined) {
        places.add(place);
        highest = Math.max(highest, address);
      }
    });
    return { places, address: highest };
  }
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

const hexOf = (bytes: Uint8Array | null) => Buffer.from(bytes ?? []).toString('hex');

/** The lowest byte comes first. */
function numberOf(bytes: Uint8Array): bigint {
  const view = new DataView(bytes.buffer, bytes.byteOffset, 32);
  const part = (index: number) => view.getBigUint64(8 * index, true) << BigInt(64 * index);
  return part(0) | part(1) | part(2) | part(3);
}

const bytesOf = (number: bigint) => Buffer.from(number.toString(16).padStart(64, '0'), 'hex').reverse();
