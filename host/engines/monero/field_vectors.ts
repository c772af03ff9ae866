/**
 * Arithmetic modulo 2^255 - 19 with many numbers at once. `bigint` takes ten times as long, and no package offers it, so
 * these few functions are put together from instructions of WebAssembly.
 *
 * A number is the sum of nine parts, each times 2^29 to the power of its place. Products have parts of up to 2^28 to either
 * side. Sums and differences are left as they come: when the largest parts of two factors are so many times 2^28, the
 * product of these counts has to stay below 14.
 */
export const partsEach = 9;
export const partBits = 29;
/** What 2^(9 * 29) is there. */
const wrapped = 19 * 2 ** 6;
/** The bytes that one takes. */
export const numberSize = 4 * partsEach;
const places = Array.from({ length: partsEach }, (_, place) => place);

type Code = readonly number[];

const addition = 0x7c;
const subtraction = 0x7d;
const multiplication = 0x7e;
const conjunction = 0x83;
const shiftLeft = 0x86;
const shiftRight = 0x87;

const get = (variable: number): Code => [0x20, variable];
const set = (variable: number): Code => [0x21, variable];
const constant = (value: number): Code => [0x42, ...signed(value)];
const load = (argument: number, place: number): Code => [...get(argument), 0x34, 2, 4 * place];
const store = (place: number, value: Code): Code => [...get(0), ...value, 0x3e, 2, 4 * place];

/** Numbers in the binary format have seven bits in a byte. */
function unsigned(value: number): Code {
  return value < 128 ? [value] : [(value % 128) | 128, ...unsigned(Math.floor(value / 128))];
}

function signed(value: number): Code {
  return value < 64 ? [value] : [(value % 128) | 128, ...signed(Math.floor(value / 128))];
}

const list = (items: readonly Code[]): Code => [...unsigned(items.length), ...items.flat()];
const sized = (code: Code): Code => [...unsigned(code.length), ...code];

/** The arguments: where the results, the first and the second operands begin, and how many they are. */
const argumentCount = 4;
const variableCount = 64;

function forEach(code: Code): Code {
  const next = [0, 1, 2].flatMap((argument) => [...get(argument), 0x41, numberSize, 0x6a, ...set(argument)]);
  const goOn = [...get(3), 0x41, 1, 0x6b, 0x22, 3, 0x0d, 0];
  return sized([1, variableCount, 0x7e, 0x03, 0x40, ...code, ...next, ...goOn, 0x0b, 0x0b]);
}

const partwise = (operation: number): Code =>
  forEach(places.flatMap((place) => store(place, [...load(1, place), ...load(2, place), operation])));

function product(isSquare: boolean): Code {
  const left = (place: number) => argumentCount + place;
  const right = (place: number) => (isSquare ? left(place) : left(9 + place));
  const sum = (place: number) => left(18 + place);
  const times = (one: number, other: number) => [...get(left(one)), ...get(right(other)), multiplication];
  const addUp = (place: number, more: Code): Code => {
    const pairs = places
      .map((one) => [one, place - one] as const)
      .filter(([one, other]) => other >= 0 && other < partsEach && (!isSquare || one < other))
      .flatMap(([one, other]) => [...times(one, other), addition]);
    const twice = isSquare ? [...constant(1), shiftLeft] : [];
    const middle = isSquare && place % 2 === 0 ? [...times(place / 2, place / 2), addition] : [];
    return [...constant(0), ...pairs, ...twice, ...middle, ...more, ...set(sum(place))];
  };
  /** Leaves a part between 0 and 2^29. */
  const carryOn = (from: number, to: number, factor = 1): Code => [
    ...[...get(sum(from)), ...constant(partBits), shiftRight, ...constant(factor), multiplication],
    ...[...get(sum(to)), addition, ...set(sum(to))],
    ...[...get(sum(from)), ...constant(2 ** partBits - 1), conjunction, ...set(sum(from))],
  ];
  const high = places.map((place) => partsEach + place);
  const middle = constant(2 ** (partBits - 1));
  return forEach([
    ...places.flatMap((place) => [...load(1, place), ...set(left(place))]),
    ...(isSquare ? [] : places.flatMap((place) => [...load(2, place), ...set(right(place))])),
    ...high.flatMap((place) => addUp(place, [])),
    ...high.slice(0, -1).flatMap((place) => carryOn(place, place + 1)),
    ...places.flatMap((place) => [
      // What is added here is taken away at the end, so that parts come to lie around 0.
      ...addUp(place, [
        ...[...get(sum(partsEach + place)), ...constant(wrapped), multiplication, addition],
        ...[...middle, addition],
      ]),
      ...(place > 0 ? carryOn(place - 1, place) : []),
    ]),
    ...carryOn(8, 0, wrapped),
    ...carryOn(0, 1),
    ...places.flatMap((place) => store(place, [...get(sum(place)), ...middle, subtraction])),
  ]);
}

const functions = {
  add: partwise(addition),
  subtract: partwise(subtraction),
  multiply: product(false),
  /** The second operands don't count. */
  square: product(true),
};
export type Operation = keyof typeof functions;

interface FieldVectors
  extends Record<Operation, (results: number, first: number, second: number, count: number) => void> {
  readonly memory: WebAssembly.Memory;
}

/** With a memory of so many bytes, in which operands and results lie. */
export function fieldVectors(bytes: number): FieldVectors {
  const named = (name: string) => sized([...Buffer.from(name)]);
  const integer = 0x7f;
  const sections: Record<number, Code> = {
    1: list([[0x60, ...list(Array(argumentCount).fill([integer])), 0]]),
    3: list(Object.keys(functions).map(() => [0])),
    5: list([[0, ...unsigned(Math.ceil(bytes / 65_536))]]),
    7: list([
      [...named('memory'), 2, 0],
      ...Object.keys(functions).map((name, index) => [...named(name), 0, index]),
    ]),
    10: list(Object.values(functions)),
  };
  const code = Object.entries(sections).flatMap(([kind, section]) => [Number(kind), ...sized(section)]);
  const module = new WebAssembly.Module(Uint8Array.of(0, ...Buffer.from('asm'), 1, 0, 0, 0, ...code));
  return new WebAssembly.Instance(module).exports as unknown as FieldVectors;
}
