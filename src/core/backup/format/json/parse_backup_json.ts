import { FormatException } from '#/toolkit/format_exception';
import { jsonDouble } from './json_numbers';

const blanks = /[ \t\n\r]*/y;
// biome-ignore lint/suspicious/noControlCharactersInRegex: a text holds them only as escapes
const textToken = /"[^"\\\x00-\x1f]*(?:\\.[^"\\\x00-\x1f]*)*"/y;
const numberToken = /-?(?:0|[1-9]\d*)(?:\.\d+)?(?:[eE][+-]?\d+)?/y;

const words = [
  ['true', true],
  ['false', false],
  ['null', null],
] as const;

/** Far more than any backup has, and far less than would break the reader. */
const deepest = 500;

/**
 * Reads the JSON of backups, in which `1.0` and `1` are two values: see `WholeDouble`. Integers that a number can't hold
 * come as a `bigint`.
 *
 * Any other text than JSON is a `FormatException`, which doesn't quote it: there may be phrases and keys in it.
 */
export function parseBackupJson(text: string): unknown {
  try {
    return new Reader(text).readAll();
  } finally {
    // The browser keeps the text of the last match in memory, which must not be a phrase.
    /^/.test('');
  }
}

class Reader {
  readonly #text: string;
  #at = 0;
  #depth = 0;

  constructor(text: string) {
    this.#text = text;
  }

  readAll(): unknown {
    const value = this.#value();
    return this.#at === this.#text.length ? value : notJson();
  }

  /** With the blanks around it. */
  #value(): unknown {
    this.#skip(blanks);
    const value = this.#bareValue();
    this.#skip(blanks);
    return value;
  }

  #bareValue(): unknown {
    switch (this.#text[this.#at]) {
      case '"':
        return this.#string();
      case '{':
        return this.#nested(() => this.#object());
      case '[':
        return this.#nested(() => this.#list());
      default:
        return this.#word();
    }
  }

  #nested<T>(read: () => T): T {
    this.#depth += 1;
    if (this.#depth > deepest) {
      notJson();
    }
    this.#at += 1;
    this.#skip(blanks);
    const value = read();
    this.#depth -= 1;
    return value;
  }

  #object(): object {
    const members: Record<string, unknown> = {};
    if (this.#passes('}')) {
      return members;
    }
    do {
      this.#skip(blanks);
      const name = this.#string();
      this.#skip(blanks);
      if (!this.#passes(':')) {
        notJson();
      }
      const value = this.#value();
      if (name === '__proto__') {
        // An assignment would change what the object is.
        Object.defineProperty(members, name, { value, configurable: true, enumerable: true, writable: true });
      } else {
        members[name] = value;
      }
    } while (this.#passes(','));
    return this.#passes('}') ? members : notJson();
  }

  #list(): unknown[] {
    const items: unknown[] = [];
    if (this.#passes(']')) {
      return items;
    }
    do {
      items.push(this.#value());
    } while (this.#passes(','));
    return this.#passes(']') ? items : notJson();
  }

  #string(): string {
    const token = this.#token(textToken);
    if (!token.includes('\\')) {
      return token.slice(1, -1);
    }
    try {
      return JSON.parse(token);
    } catch {
      return notJson();
    }
  }

  #word(): unknown {
    for (const [word, value] of words) {
      if (this.#text.startsWith(word, this.#at)) {
        this.#at += word.length;
        return value;
      }
    }
    return numberOf(this.#token(numberToken));
  }

  #token(pattern: RegExp): string {
    const start = this.#at;
    this.#skip(pattern);
    return this.#at === start ? notJson() : this.#text.slice(start, this.#at);
  }

  /** Stays where it is when the pattern isn't there. */
  #skip(pattern: RegExp): void {
    pattern.lastIndex = this.#at;
    if (pattern.test(this.#text)) {
      this.#at = pattern.lastIndex;
    }
  }

  #passes(character: string): boolean {
    const isThere = this.#text[this.#at] === character;
    this.#at += isThere ? 1 : 0;
    return isThere;
  }
}

function numberOf(token: string): unknown {
  const value = Number(token);
  if (!Number.isFinite(value)) {
    // Nobody could write it back.
    return notJson();
  }
  if (/[.eE]/.test(token)) {
    return jsonDouble(value);
  }
  if (Number.isSafeInteger(value)) {
    return value + 0; // "-0" is the integer 0.
  }
  const integer = BigInt(token);
  // What has more than 64 bits can only be a double.
  return integer === BigInt.asIntN(64, integer) ? integer : jsonDouble(value);
}

function notJson(): never {
  throw new FormatException('not JSON');
}
