import { concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { keccak256 } from '#/core/crypto/keccak256';
import { isJsonObject } from '#/core/utils/json_object';
import { FormatException } from '#/toolkit/format_exception';
import { encodeTypedValue } from './encode_typed_value';
import { listTypeOf, ownMember, type TypedDataTypes, type TypedMember } from './typed_data_types';

/** The older one has no lists, and leaves out members that are missing. */
export type TypedDataVersion = 'V3' | 'V4';

/**
 * In characters of type names; a value counts as ten. Far more than any contract takes, and little enough that a page can't
 * bring the whole app to a halt by what nobody will ever be shown.
 */
const mostWork = 2_000_000;

interface TypedStruct {
  readonly hash: Uint8Array;
  readonly members: readonly TypedMember[];
}

/** Hashes structs as contracts do. Throws a `FormatException` for values that their types don't allow. */
export class TypedDataHasher {
  readonly #types: TypedDataTypes;
  readonly #version: TypedDataVersion;
  /** A list may have thousands of the same. */
  readonly #structs = new Map<string, TypedStruct | null>();
  #work = 0;

  constructor(types: TypedDataTypes, version: TypedDataVersion) {
    this.#types = types;
    this.#version = version;
  }

  hash(type: string, value: unknown): Uint8Array {
    const struct = this.#structOf(type);
    if (!struct || !isJsonObject(value)) {
      throw new FormatException(`a value is no ${type}`);
    }
    const words = struct.members.flatMap(({ name, type: memberType }) => {
      const member = ownMember(value, name);
      return member === undefined && this.#version === 'V3' ? [] : [this.#wordOf(memberType, member)];
    });
    return keccak256(concatBytes(struct.hash, ...words));
  }

  #wordOf(type: string, value: unknown): Uint8Array {
    this.#count(10);
    if (this.#structOf(type)) {
      const isMissing = (value ?? null) === null && this.#version === 'V4';
      return isMissing ? new Uint8Array(32) : this.hash(type, value);
    }
    const list = listTypeOf(type);
    if (!list) {
      return encodeTypedValue(type, value);
    }
    if (this.#version === 'V3') {
      throw new FormatException('lists need the newer version');
    }
    if (!Array.isArray(value) || (list.length !== null && list.length !== value.length)) {
      throw new FormatException(`a value is no ${type}`);
    }
    return keccak256(concatBytes(...value.map((item) => this.#wordOf(list.item, item))));
  }

  #structOf(type: string): TypedStruct | null {
    const known = this.#structs.get(type);
    if (known !== undefined) {
      return known;
    }
    const members = this.#types.membersOf(type);
    const struct = members && { members, hash: this.#hashOfType(type) };
    this.#structs.set(type, struct);
    return struct;
  }

  /** Each type is written out with all those below it, so a long chain of them grows without end. */
  #hashOfType(type: string): Uint8Array {
    const encoding = this.#types.encodingOf(type);
    this.#count(encoding.length);
    return keccak256(utf8ToBytes(encoding));
  }

  #count(work: number): void {
    this.#work += work;
    if (this.#work > mostWork) {
      throw new FormatException('there is too much of it');
    }
  }
}
