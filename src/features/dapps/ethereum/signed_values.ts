import { bytesToHex } from '@noble/hashes/utils.js';
import { toEip55Address } from '#/core/address/codecs/to_eip55_address';
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { FormatException } from '#/toolkit/format_exception';
import { encodeTypedValue } from './encode_typed_value';
import { ownMember } from './typed_data_types';

const addressDigits = 40;

/** The values of a struct as contracts get them, however a page writes them. Throws a `FormatException` for a missing one. */
export class SignedValues {
  readonly #values: JsonObject;

  constructor(values: unknown) {
    if (!isJsonObject(values)) {
      throw new FormatException('a struct is missing');
    }
    this.#values = values;
  }

  address(name: string): string {
    return toEip55Address(this.#digits('address', name).slice(-addressDigits));
  }

  number(name: string): bigint {
    return BigInt(`0x${this.#digits('uint256', name)}`);
  }

  flag(name: string): boolean {
    return BigInt(`0x${this.#digits('bool', name)}`) === 1n;
  }

  /** In hexadecimal. */
  bytes(name: string): string {
    this.#digits('bytes', name);
    return String(ownMember(this.#values, name)).toLowerCase();
  }

  struct(name: string): SignedValues {
    return new SignedValues(ownMember(this.#values, name));
  }

  /** Also those in lists of lists. */
  structs(name: string): readonly SignedValues[] {
    return [ownMember(this.#values, name)]
      .flat(Number.POSITIVE_INFINITY)
      .map((item) => new SignedValues(item));
  }

  #digits(type: string, name: string): string {
    return bytesToHex(encodeTypedValue(type, ownMember(this.#values, name)));
  }
}
