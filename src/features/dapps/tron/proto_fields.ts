import { FormatException } from '#/toolkit/format_exception';

export interface ProtoField {
  readonly number: number;
  /** Null for kinds that the chain's messages don't have. */
  readonly value: bigint | Uint8Array | null;
}

const longestVarint = 10;

/** The fields of a message of protocol buffers, in their order. Throws a `FormatException` for what is none. */
export function protoFields(bytes: Uint8Array): readonly ProtoField[] {
  const fields: ProtoField[] = [];
  let position = 0;
  const take = (length: number) => {
    const end = position + length;
    if (end > bytes.length) {
      throw new FormatException('the message ends early');
    }
    const taken = bytes.subarray(position, end);
    position = end;
    return taken;
  };
  const varint = () => {
    let value = 0n;
    for (let place = 0; place < longestVarint; place += 1) {
      const [byte = 0] = take(1);
      value += BigInt(byte % 128) << BigInt(7 * place);
      if (byte < 128) {
        return BigInt.asUintN(64, value);
      }
    }
    throw new FormatException('a number is too long');
  };
  const fieldValue = (kind: number) => {
    switch (kind) {
      case 0:
        return varint();
      case 1:
        return take(8) && null;
      case 2:
        return take(Number(varint()));
      case 5:
        return take(4) && null;
      default:
        throw new FormatException('a field of an unknown kind');
    }
  };
  while (position < bytes.length) {
    const tag = Number(varint());
    if (tag < 8) {
      throw new FormatException('a field without a number');
    }
    fields.push({ number: Math.floor(tag / 8), value: fieldValue(tag % 8) });
  }
  return fields;
}

/** The last one counts. Zero when there is none. */
export function integerIn(fields: readonly ProtoField[], number: number): bigint {
  const value = fields.findLast((field) => field.number === number)?.value;
  return typeof value === 'bigint' ? BigInt.asIntN(64, value) : 0n;
}

/** The last one counts. Empty when there is none. */
export function bytesIn(fields: readonly ProtoField[], number: number): Uint8Array {
  return allBytesIn(fields, number).at(-1) ?? new Uint8Array();
}

export function allBytesIn(fields: readonly ProtoField[], number: number): readonly Uint8Array[] {
  return fields.flatMap((field) =>
    field.number === number && field.value instanceof Uint8Array ? [field.value] : [],
  );
}
