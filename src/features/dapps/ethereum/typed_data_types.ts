import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { FormatException } from '#/toolkit/format_exception';

export interface TypedMember {
  readonly name: string;
  readonly type: string;
}

const shape = /^[\w$]+(?:\[\d*\])*$/;
/**
 * With brackets and commas it could stand for a whole other type, whose fields people would not see. With the other marks, or
 * without a letter, it could pass for a field that stands elsewhere, such as the one that says who may take the tokens.
 */
const memberName = /^[^(),.[\]]+$/;
/** What is declared as "uint256[]" would be shown as a struct, and read by contracts as a list of numbers. */
const typeName = /^[^(),[\]]*$/;

/** The structs that typed data declares. Everything else in it is signed by nobody. */
export class TypedDataTypes {
  readonly #types: JsonObject;
  /** Those that were read already. There can be thousands, and each value asks for them. */
  readonly #members = new Map<string, readonly TypedMember[]>();

  constructor(types: JsonObject) {
    this.#types = types;
  }

  /** Null for a type that isn't a struct. Throws a `FormatException` for a damaged one. */
  membersOf(type: string): readonly TypedMember[] | null {
    const known = this.#members.get(type);
    if (known) {
      return known;
    }
    const members = Object.hasOwn(this.#types, type) ? this.#types[type] : null;
    if (!Array.isArray(members)) {
      return null;
    }
    const declared = members.map(memberOf);
    // Of two with one name, one would be shown and both would be signed.
    const isClear = new Set(declared.map(({ name }) => name)).size === declared.length;
    if (!isClear || !typeName.test(type)) {
      return damaged();
    }
    this.#members.set(type, declared);
    return declared;
  }

  /** Itself alone: all that the members of a domain can be. */
  only(type: string): TypedDataTypes {
    return new TypedDataTypes({ [type]: this.#types[type] });
  }

  /** "Mail(Person from,string contents)Person(string name)": itself first, then those that it needs by name. */
  encodingOf(type: string): string {
    const needed = new Set<string>([type]);
    for (const name of needed) {
      for (const member of this.membersOf(name) ?? []) {
        const inner = member.type.replace(/\[.*$/, '');
        if (!needed.has(inner) && this.membersOf(inner)) {
          needed.add(inner);
        }
      }
    }
    needed.delete(type);
    return [type, ...[...needed].sort()]
      .map(
        (name) => `${name}(${(this.membersOf(name) ?? []).map((member) => `${member.type} ${member.name}`)})`,
      )
      .join('');
  }
}

/** "Item[3][]" is a list of "Item[3]" with any number of them; null for what isn't a list. */
export function listTypeOf(type: string): { readonly item: string; readonly length: number | null } | null {
  const start = type.lastIndexOf('[');
  const length = type.slice(start + 1, -1);
  return start < 0 ? null : { item: type.slice(0, start), length: length === '' ? null : Number(length) };
}

/** A field that the object has itself, not one that every object has. */
export function ownMember(object: JsonObject, name: string): unknown {
  return Object.hasOwn(object, name) ? object[name] : undefined;
}

function memberOf(member: unknown): TypedMember {
  const { name, type } = isJsonObject(member) ? member : {};
  return typeof name === 'string' && typeof type === 'string' && shape.test(type) && memberName.test(name)
    ? { name, type }
    : damaged();
}

function damaged(): never {
  throw new FormatException('a type is damaged');
}
