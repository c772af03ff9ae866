import { concatBytes } from '@noble/hashes/utils.js';
import { toEip55Address } from '#/core/address/codecs/to_eip55_address';
import type { Asset } from '#/core/assets/asset';
import { keccak256 } from '#/core/crypto/keccak256';
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { parseJson } from '#/core/utils/parse_json';
import { FormatException } from '#/toolkit/format_exception';
import { parseQuantity } from '../frame/parse_quantity';
import { indentedJson } from './indented_json';
import { type ReadSignature, readSignature, unreadSignature } from './read_signature';
import { isAddressShaped } from './require_account';
import { SignedValues } from './signed_values';
import { TypedDataHasher, type TypedDataVersion } from './typed_data_hasher';
import { ownMember, TypedDataTypes } from './typed_data_types';
import { typedFieldsOf } from './typed_fields_of';

const domainType = 'EIP712Domain';
const mainnet = 1n;
/** Deeper data could be signed without anybody being able to see all of it: what isn't declared is shown too. */
const deepestLevel = 200;

/** Why the wallet doesn't sign typed data, in words for the page. */
export class EthTypedDataException extends Error {
  override readonly name = 'EthTypedDataException';
}

export interface EthTypedDataSummary {
  readonly name: string;
  readonly primaryType: string;
  readonly verifyingContract: string | null;
  /** Where each value stands, as "items[0].amount", and the value. */
  readonly fields: readonly (readonly [path: string, value: string])[];
}

/** What a contract is to be told in the wallet's name. It shows what is signed, and nothing else. */
export class EthTypedData {
  readonly #data: JsonObject;
  readonly #domain: JsonObject;
  readonly #message: JsonObject;
  readonly #types: TypedDataTypes;

  private constructor(
    readonly version: TypedDataVersion,
    readonly primaryType: string,
    parts: Readonly<Record<'data' | 'domain' | 'message' | 'types', JsonObject>>,
  ) {
    this.#data = parts.data;
    this.#domain = parts.domain;
    this.#message = parts.message;
    this.#types = new TypedDataTypes(parts.types);
  }

  /** `input` is the text or the object of a page. Throws an `EthTypedDataException`. */
  static parse(input: unknown, version: TypedDataVersion): EthTypedData {
    const data = typeof input === 'string' ? jsonIn(input) : input;
    if (!isJsonObject(data)) {
      return refuse('typed data must be an object');
    }
    const { domain, message, primaryType, types } = data;
    if (!isJsonObject(types) || Object.keys(types).length === 0) {
      return refuse('typed data has no "types"');
    }
    if (!Array.isArray(ownMember(types, domainType))) {
      return refuse(`typed data "types" has no ${domainType}`);
    }
    if (typeof primaryType !== 'string' || primaryType === '') {
      return refuse('typed data has no "primaryType"');
    }
    if (!Array.isArray(ownMember(types, primaryType))) {
      return refuse(`typed data "types" does not declare primaryType "${primaryType}"`);
    }
    if (!isJsonObject(domain)) {
      return refuse('typed data has no "domain"');
    }
    if (!isJsonObject(message)) {
      return refuse('typed data has no "message"');
    }
    checkChain(domain);
    return new EthTypedData(version, primaryType, { data, domain, message, types });
  }

  /** Throws an `EthTypedDataException` for data that can't be signed. */
  get summary(): EthTypedDataSummary {
    return encodable(() => ({
      name: this.#domainText('name') ?? '',
      primaryType: this.primaryType,
      verifyingContract: this.#domainText('verifyingContract'),
      fields: this.#signsMessage ? typedFieldsOf(this.#types, this.primaryType, this.#message) : [],
    }));
  }

  /** What whoever gets the account's signature can do. Throws an `EthTypedDataException`. */
  readFor(account: string, tokens: readonly Asset[]): ReadSignature {
    const contract = this.#domainText('verifyingContract')?.toLowerCase();
    if (!this.#signsMessage || !isAddressShaped(contract)) {
      return unreadSignature;
    }
    const message = {
      type: this.#types.encodingOf(this.primaryType),
      values: new SignedValues(this.#message),
      contract: toEip55Address(contract),
      account: toEip55Address(account),
    };
    return encodable(() => readSignature(message, tokens));
  }

  /** Otherwise contracts of other networks take it, too. */
  get namesChain(): boolean {
    return this.#isInDomain('chainId');
  }

  /** All that the page sent, also what isn't signed. */
  get prettyJson(): string {
    return indentedJson(this.#data);
  }

  /** What the wallet signs. Throws an `EthTypedDataException` for values that their types don't allow. */
  get digest(): Uint8Array {
    return encodable(() => {
      if (isDeeperThan(this.#data, deepestLevel)) {
        throw new FormatException('it is nested too deeply');
      }
      const domain = new TypedDataHasher(this.#types.only(domainType), this.version);
      const message = new TypedDataHasher(this.#types, this.version);
      return keccak256(
        concatBytes(
          Uint8Array.of(0x19, 0x01),
          domain.hash(domainType, this.#domain),
          this.#signsMessage ? message.hash(this.primaryType, this.#message) : new Uint8Array(),
        ),
      );
    });
  }

  /** Who signs a domain signs nothing else. */
  get #signsMessage(): boolean {
    return this.primaryType !== domainType;
  }

  #domainText(name: string): string | null {
    const text = this.#isInDomain(name) ? ownMember(this.#domain, name) : null;
    return typeof text === 'string' ? text : null;
  }

  #isInDomain(name: string): boolean {
    return this.#types.membersOf(domainType)?.some((member) => member.name === name) ?? false;
  }
}

function checkChain(domain: JsonObject): void {
  // Tokens of some other chains have its number there. What is longer was made up.
  const salt = parseQuantity(`${domain.salt}`.toLowerCase()) ?? 0n;
  if (salt !== 0n && salt !== mainnet && salt === BigInt.asUintN(64, salt)) {
    refuse(`Provided chainId ${salt} must match the active chain ${mainnet}`);
  }
  if (!Object.hasOwn(domain, 'chainId')) {
    return;
  }
  const chainId = parseQuantity(domain.chainId);
  if (chainId === null || chainId !== BigInt.asIntN(64, chainId)) {
    refuse('domain.chainId is not a number');
  } else if (chainId !== mainnet) {
    refuse(`Provided chainId ${chainId} must match the active chain ${mainnet}`);
  }
}

function jsonIn(text: string): unknown {
  try {
    return parseJson(text);
  } catch {
    return refuse('typed data is not valid JSON');
  }
}

function isDeeperThan(value: unknown, levels: number): boolean {
  return (
    typeof value === 'object' &&
    value !== null &&
    (levels === 0 || Object.values(value).some((member) => isDeeperThan(member, levels - 1)))
  );
}

/** Also for data so deep that nothing can walk through it. */
function encodable<T>(work: () => T): T {
  try {
    return work();
  } catch (error) {
    return refuse(`typed data cannot be encoded: ${error instanceof Error ? error.message : error}`);
  }
}

function refuse(message: string): never {
  throw new EthTypedDataException(message);
}
