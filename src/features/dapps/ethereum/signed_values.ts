import { bytesToHex } from '@noble/hashes/utils.js';
import { toEip55Address } from '#/core/address/codecs/to_eip55_address';
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { FormatException } from '#/toolkit/format_exception';
import { everything } from '../tokens/token_call_of';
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
    return toEip55Address(bytesToHex(encodeTypedValue('address', this.#at(name))).slice(-addressDigits));
  }

  /** Who may take a token or not at all may take all of it. */
  amount(name: string): bigint {
    const value = this.#at(name);
    return typeof value === 'boolean'
      ? value
        ? everything
        : 0n
      : BigInt(`0x${bytesToHex(encodeTypedValue('uint256', value))}`);
  }

  /** In hexadecimal. */
  bytes(name: string): string {
    return String(this.#at(name));
  }

  /** One, a list, or lists of lists. */
  structs(name: string): readonly SignedValues[] {
    return [this.#at(name)].flat(Number.POSITIVE_INFINITY).map((struct) => new SignedValues(struct));
  }

  #at(name: string): unknown {
    return ownMember(this.#values, name);
  }
}
