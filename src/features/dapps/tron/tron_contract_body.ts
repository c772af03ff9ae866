/*
 * Translates the parameter of a contract between protocol buffer bytes and a typed body, for the
 * three types that the wallet signs. `readTronContractBody` and `writeTronContractBody` mirror
 * each other field by field, and the decoder relies on that when it encodes a transaction again to
 * compare bytes. The type's name chooses the layout, and the same name leads to the chain's number
 * and to the type URL.
 */
import { protoMessage } from '#/core/wallet/tron/proto_message';
import { bytesIn, integerIn, protoFields } from './proto_fields';

/** What a transaction does, as far as the wallet signs it. Addresses are 21 bytes, amounts may be negative. */
export type TronContractBody =
  | {
      readonly type: 'TransferContract';
      readonly owner: Uint8Array;
      readonly to: Uint8Array;
      readonly amount: bigint;
    }
  | {
      readonly type: 'TransferAssetContract';
      /**
       * The decoded bytes of the name, which `tronIntentOf` reads as the digits of a token id.
       */
      readonly assetName: Uint8Array;
      readonly owner: Uint8Array;
      readonly to: Uint8Array;
      readonly amount: bigint;
    }
  | {
      readonly type: 'TriggerSmartContract';
      readonly owner: Uint8Array;
      readonly contract: Uint8Array;
      readonly callValue: bigint;
      readonly data: Uint8Array;
      readonly callTokenValue: bigint;
      readonly tokenId: bigint;
    };

type TronContractType = TronContractBody['type'];

/**
 * The `Record` makes the compiler ask for a number when a type joins the union.
 */
const typeNumbers: Readonly<Record<TronContractType, bigint>> = {
  TransferContract: 1n,
  TransferAssetContract: 2n,
  TriggerSmartContract: 31n,
};

export function isTronContractType(name: unknown): name is TronContractType {
  // `Object.hasOwn` leaves out inherited keys: with `in`, "constructor" would count as a type.
  return typeof name === 'string' && Object.hasOwn(typeNumbers, name);
}

export function tronContractNumber(type: TronContractType): bigint {
  return typeNumbers[type];
}

export function tronTypeUrl(type: string): string {
  return `type.googleapis.com/protocol.${type}`;
}

/** The last part: "…/protocol.TransferContract" is a "TransferContract". */
export function tronTypeNameIn(url: string): string {
  // Without any dot `lastIndexOf` gives -1, so the slice starts at 0 and keeps the whole text.
  return url.slice(url.lastIndexOf('.') + 1);
}

/** Throws a `FormatException` for bytes that are no message. */
export function readTronContractBody(type: TronContractType, bytes: Uint8Array): TronContractBody {
  const fields = protoFields(bytes);
  // Field numbers differ by type: the owner is field 1 of a TRX transfer but field 2 after an
  // asset's name. Absent fields become zero or empty.
  switch (type) {
    case 'TransferContract':
      return { type, owner: bytesIn(fields, 1), to: bytesIn(fields, 2), amount: integerIn(fields, 3) };
    case 'TransferAssetContract':
      return {
        type,
        assetName: bytesIn(fields, 1),
        owner: bytesIn(fields, 2),
        to: bytesIn(fields, 3),
        amount: integerIn(fields, 4),
      };
    case 'TriggerSmartContract':
      return {
        type,
        owner: bytesIn(fields, 1),
        contract: bytesIn(fields, 2),
        callValue: integerIn(fields, 3),
        data: bytesIn(fields, 4),
        callTokenValue: integerIn(fields, 5),
        tokenId: integerIn(fields, 6),
      };
  }
}

export function writeTronContractBody(body: TronContractBody): Uint8Array {
  // A number changed here must change in the reader too, or honest transactions no longer encode
  // to their own bytes.
  switch (body.type) {
    case 'TransferContract':
      return protoMessage([1, body.owner], [2, body.to], [3, unsigned(body.amount)]);
    case 'TransferAssetContract':
      return protoMessage([1, body.assetName], [2, body.owner], [3, body.to], [4, unsigned(body.amount)]);
    case 'TriggerSmartContract':
      return protoMessage(
        [1, body.owner],
        [2, body.contract],
        [3, unsigned(body.callValue)],
        [4, body.data],
        [5, unsigned(body.callTokenValue)],
        [6, unsigned(body.tokenId)],
      );
  }
}

/** Messages have negative numbers as very large ones. */
export function unsigned(value: bigint): bigint {
  // -1n becomes 18446744073709551615n, and `integerIn` turns that back into -1n.
  return BigInt.asUintN(64, value);
}
