import { fieldVectors, numberSize, type Operation, partBits, partsEach } from './field_vectors';

/** More at once wouldn't stay in the processor's nearest memory. */
const mostPoints = 64;

/**
 * Rows of numbers, one for each point. A point is x/z and y/z, and xy/z = t = d * plus. One that is added is prepared: as
 * 2z, 2t times the curve's constant, y - x, and y + x. Rows that are used at once follow each other.
 */
const [x, y, z, t, minus, plus] = [0, 1, 2, 3, 4, 5];
const [a, b, c, d] = [6, 7, 8, 9];
const [one, curve, rootOfMinusOne] = [10, 11, 12];
const step = 13;
/** The points themselves, three times, five times and so on. */
const oddMultiples = 17;
const windowBits = 4;
const rowCount = oddMultiples + 4 * 2 ** (windowBits - 1);

const multiplesOfBase = rowCount * mostPoints * partsEach;
const preparedParts = 4 * partsEach;
const factorBytes = 32;
const minusBase: Uint8Array = Buffer.from(`58${'66'.repeat(30)}e6`, 'hex');

/** Computes with many points of Monero's curve at once, ten times as fast as one by one with `bigint`. */
export class PointVectors {
  readonly #field = fieldVectors(4 * (multiplesOfBase + 256 * factorBytes * preparedParts));
  readonly #memory = new Int32Array(this.#field.memory.buffer);
  readonly #number = new Int32Array(partsEach);
  /** How many points there are now. */
  #count = 0;
  #knowsMultiplesOfBase = false;

  /** What is no point counts as the neutral element. */
  multiply(points: readonly Uint8Array[], factor: Factor): Uint8Array[] {
    return inVectors(points, (some) => {
      this.#read(some);
      this.#prepareOddMultiples();
      this.#setNeutral();
      for (const { multiple, doublings } of factor) {
        this.#add(oddMultiples + 2 * (multiple - 1));
        for (let left = doublings; left > 0; left -= 1) {
          this.#double();
        }
      }
      return this.#write();
    });
  }

  /** Takes that many times the curve's base from each. Null: it is no point. */
  subtractMultiplesOfBase(
    points: readonly Uint8Array[],
    factors: readonly Uint8Array[],
  ): (Uint8Array | null)[] {
    if (!this.#knowsMultiplesOfBase && points.length > 0) {
      this.#prepareMultiplesOfBase();
      this.#knowsMultiplesOfBase = true;
    }
    return inVectors(points, (some, from) => {
      const arePoints = this.#read(some);
      for (let byte = 0; byte < factorBytes; byte += 1) {
        for (let index = 0; index < some.length; index += 1) {
          const multiple = multipleOfBase(byte, factors[from + index]?.[byte] ?? 0);
          for (let row = 0; row < 4; row += 1) {
            this.#copy(multiple + row * partsEach, this.#place(step + row, index));
          }
        }
        this.#add(step);
      }
      return this.#write().map((point, index) => (arePoints[index] ? point : null));
    });
  }

  /** 0 to -255 times the base, and 256 times as much for each further byte of a factor. */
  #prepareMultiplesOfBase(): void {
    let next = [minusBase];
    const bases: Uint8Array[] = [];
    while (bases.length < factorBytes) {
      bases.push(...next);
      next = this.multiply(next, factorOf(256n));
    }
    this.#read(bases);
    this.#prepare(oddMultiples);
    this.#setNeutral();
    for (let factor = 0; factor < 256; factor += 1) {
      this.#prepare(step);
      for (let byte = 0; byte < factorBytes; byte += 1) {
        for (let row = 0; row < 4; row += 1) {
          this.#copy(this.#place(step + row, byte), multipleOfBase(byte, factor) + row * partsEach);
        }
      }
      this.#add(oddMultiples);
    }
  }

  #prepareOddMultiples(): void {
    this.#prepare(oddMultiples);
    this.#double();
    this.#prepare(step);
    this.#add(oddMultiples);
    for (let row = oddMultiples + 4; row < rowCount; row += 4) {
      this.#prepare(row);
      this.#add(step);
    }
  }

  #prepare(to: number): void {
    this.#run('multiply', t, d, plus);
    this.#run('add', to, z, z);
    this.#run('multiply', to + 1, t, curve);
    this.#run('add', to + 1, to + 1, to + 1);
    this.#run('subtract', to + 2, y, x);
    this.#run('add', to + 3, y, x);
  }

  #add(prepared: number): void {
    this.#run('multiply', t, d, plus);
    this.#run('subtract', minus, y, x);
    this.#run('add', plus, y, x);
    this.#run('multiply', a, z, prepared, 4 * this.#count);
    this.#run('add', plus, d, c);
    this.#run('subtract', d, d, c);
    this.#run('add', minus, a, b);
    this.#run('subtract', c, a, b);
    this.#makePoints();
  }

  #double(): void {
    this.#run('add', t, x, y);
    this.#run('square', a, x, x, 4 * this.#count);
    this.#run('add', plus, a, b);
    this.#run('subtract', minus, b, a);
    this.#run('subtract', d, d, plus);
    this.#run('add', c, c, c);
    this.#run('subtract', c, c, minus);
    this.#makePoints();
  }

  #makePoints(): void {
    this.#run('multiply', x, d, c);
    this.#run('multiply', y, plus, minus);
    this.#run('multiply', z, minus, c);
  }

  #setNeutral(): void {
    this.#fill(x, zero);
    this.#fill(y, unit);
    this.#fill(z, unit);
    this.#fill(d, zero);
  }

  /** Takes these points, and the neutral element for what is none. Tells which are points. */
  #read(points: readonly Uint8Array[]): boolean[] {
    this.#count = points.length;
    this.#fill(z, unit);
    this.#fill(one, unit);
    this.#fill(curve, curveConstant);
    this.#fill(rootOfMinusOne, numberRootOfMinusOne);
    points.forEach((point, index) => {
      this.#memory.set(numberIn(point), this.#place(y, index));
    });
    // x² = a / b
    this.#run('square', a, y, y);
    this.#run('multiply', b, a, curve);
    this.#run('add', b, b, one);
    this.#run('subtract', a, a, one);
    // x is ab³(ab⁷)^(2^252 - 3), or that times the root of -1.
    this.#run('square', c, b, b);
    this.#run('multiply', c, c, b);
    this.#run('multiply', x, a, c);
    this.#run('square', c, c, c);
    this.#run('multiply', c, c, b);
    this.#run('multiply', c, c, a);
    this.#raise(c);
    this.#run('multiply', x, x, d);
    this.#run('square', c, x, x);
    this.#run('multiply', c, c, b);
    this.#run('subtract', b, c, a);
    this.#run('add', c, c, a);
    this.#run('multiply', d, x, rootOfMinusOne);
    const arePoints = points.map((point, index) => this.#chooseRoot(index, (point[31] ?? 0) >> 7));
    this.#run('multiply', d, x, one);
    this.#run('multiply', plus, y, one);
    return arePoints;
  }

  /** Row b is 0 when x is the root, and c when d is. */
  #chooseRoot(index: number, sign: number): boolean {
    const isZero = (row: number) => this.#reduced(row, index).every((part) => part === 0);
    const place = this.#place(x, index);
    if (!isZero(b)) {
      if (!isZero(c)) {
        this.#memory.set(zero, place);
        this.#memory.set(unit, this.#place(y, index));
        return false;
      }
      this.#copy(this.#place(d, index), place);
    }
    if ((this.#reduced(x, index)[0] ?? 0) % 2 !== sign) {
      for (let part = place; part < place + partsEach; part += 1) {
        this.#memory[part] = -(this.#memory[part] ?? 0);
      }
    }
    return true;
  }

  #write(): Uint8Array[] {
    this.#invert();
    this.#run('multiply', x, x, a);
    this.#run('multiply', y, y, a);
    return Array.from({ length: this.#count }, (_, index) => {
      const bytes = bytesOf(this.#reduced(y, index));
      bytes[31] = (bytes[31] ?? 0) | (((this.#reduced(x, index)[0] ?? 0) % 2) << 7);
      return bytes;
    });
  }

  /** Makes 1 / z in row a: all for little more than the price of one. */
  #invert(): void {
    const { multiply } = this.#field;
    const at = (row: number, index: number) => 4 * this.#place(row, index);
    const last = this.#count - 1;
    // Row b has the product of all up to there.
    multiply(at(b, 0), at(z, 0), at(one, 0), 1);
    for (let index = 1; index <= last; index += 1) {
      multiply(at(b, index), at(b, index - 1), at(z, index), 1);
    }
    multiply(at(c, 0), at(b, last), at(one, 0), 1);
    // The inverse is the power of 2^255 - 21.
    this.#raise(c, 1);
    this.#square(d, d, 3, 1);
    this.#run('multiply', d, d, c, 1);
    this.#square(c, c, 1, 1);
    this.#run('multiply', d, d, c, 1);
    for (let index = last; index > 0; index -= 1) {
      multiply(at(a, index), at(b, index - 1), at(d, 0), 1);
      multiply(at(d, 0), at(d, 0), at(z, index), 1);
    }
    multiply(at(a, 0), at(d, 0), at(one, 0), 1);
  }

  /** Makes row d of another, to the power of 2^252 - 3. */
  #raise(from: number, count = this.#count): void {
    // So far it is the power of 2^ones - 1.
    let ones = 1;
    this.#run('multiply', d, from, one, count);
    for (const isNextOdd of [true, true, true, true, false, true, false]) {
      this.#square(plus, d, ones, count);
      this.#run('multiply', d, d, plus, count);
      ones *= 2;
      if (isNextOdd) {
        this.#square(d, d, 1, count);
        this.#run('multiply', d, d, from, count);
        ones += 1;
      }
    }
    this.#square(d, d, 2, count);
    this.#run('multiply', d, d, from, count);
  }

  #square(to: number, from: number, times: number, count: number): void {
    this.#run('square', to, from, from, count);
    for (let left = times - 1; left > 0; left -= 1) {
      this.#run('square', to, to, to, count);
    }
  }

  #run(operation: Operation, to: number, left: number, right: number, count = this.#count): void {
    const size = this.#count * numberSize;
    this.#field[operation](to * size, left * size, right * size, count);
  }

  #place(row: number, index: number): number {
    return (row * this.#count + index) * partsEach;
  }

  #fill(row: number, number: Int32Array): void {
    for (let index = 0; index < this.#count; index += 1) {
      this.#memory.set(number, this.#place(row, index));
    }
  }

  #copy(from: number, to: number): void {
    for (let part = 0; part < partsEach; part += 1) {
      this.#memory[to + part] = this.#memory[from + part] ?? 0;
    }
  }

  /** The parts of a number in its one form, from 0 up to the prime. They hold until the next call. */
  #reduced(row: number, index: number): Int32Array {
    const number = this.#number;
    const place = this.#place(row, index);
    for (let part = 0; part < partsEach; part += 1) {
      number[part] = this.#memory[place + part] ?? 0;
    }
    wrap(number);
    wrap(number);
    if ((number[0] ?? 0) > lowBits - 19) {
      // It may be the prime or more, which shows with 19 more.
      const larger = Int32Array.of((number[0] ?? 0) + 19, ...number.subarray(1));
      return carry(larger) > 0 ? larger : number;
    }
    return number;
  }
}

const lowBits = 2 ** partBits - 1;
const topBits = 255 - (partsEach - 1) * partBits;
const zero = new Int32Array(partsEach);
const unit = Int32Array.of(1, ...zero.subarray(1));
const curveConstant = numberIn(
  Buffer.from('a3785913ca4deb75abd841414d0a700098e879777940c78c73fe6f2bee6c0352', 'hex'),
);
const numberRootOfMinusOne = numberIn(
  Buffer.from('b0a00e4a271beec478e42fad0618432fa7d7fb3d99004d2b0bdfc14f8024832b', 'hex'),
);

const multipleOfBase = (byte: number, factor: number) =>
  multiplesOfBase + (256 * byte + factor) * preparedParts;

/** Leaves a number below 2^255, or nearly so. */
function wrap(number: Int32Array): void {
  const over = carry(number);
  number[0] = (number[0] ?? 0) + 19 * over;
}

/** Brings all parts into their range. Gives how often 2^255 is left over. */
function carry(number: Int32Array): number {
  let over = 0;
  for (let part = 0; part < partsEach; part += 1) {
    const sum = (number[part] ?? 0) + over;
    const bits = part === partsEach - 1 ? topBits : partBits;
    over = sum >> bits;
    number[part] = sum - (over << bits);
  }
  return over;
}

/** The lowest byte comes first. The highest bit doesn't count. */
function numberIn(bytes: Uint8Array): Int32Array {
  const number = new Int32Array(partsEach);
  for (let byte = 0; byte < 32; byte += 1) {
    const part = Math.floor((8 * byte) / partBits);
    const shift = (8 * byte) % partBits;
    const value = bytes[byte] ?? 0;
    number[part] = (number[part] ?? 0) | ((value << shift) & lowBits);
    if (shift > partBits - 8) {
      number[part + 1] = value >> (partBits - shift);
    }
  }
  number[partsEach - 1] = (number[partsEach - 1] ?? 0) & (2 ** topBits - 1);
  return number;
}

function bytesOf(number: Int32Array): Uint8Array {
  const bytes = new Uint8Array(32);
  for (let byte = 0; byte < 32; byte += 1) {
    const part = Math.floor((8 * byte) / partBits);
    const shift = (8 * byte) % partBits;
    bytes[byte] = ((number[part] ?? 0) >> shift) | ((number[part + 1] ?? 0) << (partBits - shift));
  }
  return bytes;
}

/** Steps from the highest bits on: to add an odd multiple of the points, and to double the sum so many times. */
export type Factor = readonly { readonly multiple: number; readonly doublings: number }[];

export function factorOf(number: bigint): Factor {
  const steps: Factor[number][] = [];
  let doublings = 0;
  for (let rest = number; rest > 0n; rest >>= 1n) {
    if (rest % 2n === 1n) {
      const multiple = Number(BigInt.asUintN(windowBits, rest));
      steps.unshift({ multiple, doublings });
      rest -= BigInt(multiple);
      doublings = 0;
    }
    doublings += 1;
  }
  return steps;
}

function inVectors<Result>(
  points: readonly Uint8Array[],
  compute: (some: readonly Uint8Array[], from: number) => Result[],
): Result[] {
  const results: Result[] = [];
  for (let from = 0; from < points.length; from += mostPoints) {
    results.push(...compute(points.slice(from, from + mostPoints), from));
  }
  return results;
}
