/*
 * Turns the protobuf bytes of a Tron transaction into an object and back. Reading goes from the
 * outer fields into each contract and, where the wallet knows the type, into its body. Writing
 * takes the same way back with the same field numbers, so a number changed on one side has to
 * change on the other.
 */
import { protoMessage } from '#/core/wallet/tron/proto_message';
import { allBytesIn, bytesIn, integerIn, protoFields } from './proto_fields';
import {
  isTronContractType,
  readTronContractBody,
  type TronContractBody,
  tronTypeNameIn,
  tronTypeUrl,
  unsigned,
  writeTronContractBody,
} from './tron_contract_body';

export interface TronRawContract {
  /**
   * Stands in a field of its own beside `typeUrl`. Reading takes both as they are and doesn't
   * compare them.
   */
  readonly type: bigint;
  readonly typeUrl: string;
  /** The bytes themselves for a type that the wallet doesn't sign. */
  readonly body: TronContractBody | Uint8Array;
  readonly provider: Uint8Array;
  readonly name: Uint8Array;
  readonly permissionId: bigint;
}

/** All that a transaction says. Empty and zero stand for what it doesn't have. */
export interface TronRawMessage {
  readonly refBlockBytes: Uint8Array;
  readonly refBlockNum: bigint;
  readonly refBlockHash: Uint8Array;
  readonly expiration: bigint;
  readonly auths: readonly Uint8Array[];
  readonly data: Uint8Array;
  readonly contracts: readonly TronRawContract[];
  readonly scripts: Uint8Array;
  readonly timestamp: bigint;
  readonly feeLimit: bigint;
}

/** Throws a `FormatException` for bytes that are no message. Fields that the chain doesn't know are left out. */
export function readTronRawMessage(bytes: Uint8Array): TronRawMessage {
  const fields = protoFields(bytes);
  return {
    refBlockBytes: bytesIn(fields, 1),
    refBlockNum: integerIn(fields, 3),
    refBlockHash: bytesIn(fields, 4),
    expiration: integerIn(fields, 8),
    auths: allBytesIn(fields, 9),
    data: bytesIn(fields, 10),
    contracts: allBytesIn(fields, 11).map(readContract),
    scripts: bytesIn(fields, 12),
    timestamp: integerIn(fields, 14),
    feeLimit: integerIn(fields, 18),
  };
}

/** The one way to write it. */
export function writeTronRawMessage(message: TronRawMessage): Uint8Array {
  // The numbers go out in rising order. Each element of `auths` and `contracts` becomes a field of
  // its own under the same number, in the order of the list.
  return protoMessage(
    [1, message.refBlockBytes],
    [3, unsigned(message.refBlockNum)],
    [4, message.refBlockHash],
    [8, unsigned(message.expiration)],
    ...message.auths.map((auth) => [9, auth] as const),
    [10, message.data],
    ...message.contracts.map((contract) => [11, writeContract(contract)] as const),
    [12, message.scripts],
    [14, unsigned(message.timestamp)],
    [18, unsigned(message.feeLimit)],
  );
}

function readContract(bytes: Uint8Array): TronRawContract {
  const fields = protoFields(bytes);
  // A message within the message: field 1 holds the type's URL and field 2 the bytes of the body.
  const parameter = protoFields(bytesIn(fields, 2));
  const typeUrl = new TextDecoder().decode(bytesIn(parameter, 1));
  const value = bytesIn(parameter, 2);
  // The name alone isn't enough. The whole URL has to be the one that `tronTypeUrl` gives for it,
  // or the body stays as bytes.
  const name = tronTypeNameIn(typeUrl);
  return {
    type: integerIn(fields, 1),
    typeUrl,
    body:
      isTronContractType(name) && typeUrl === tronTypeUrl(name) ? readTronContractBody(name, value) : value,
    provider: bytesIn(fields, 3),
    name: bytesIn(fields, 4),
    permissionId: integerIn(fields, 5),
  };
}

function writeContract({ body, name, permissionId, provider, type, typeUrl }: TronRawContract): Uint8Array {
  // A body that was not decoded goes back as the bytes that were read.
  const value = body instanceof Uint8Array ? body : writeTronContractBody(body);
  return protoMessage(
    [1, unsigned(type)],
    [2, protoMessage([1, typeUrl], [2, value])],
    [3, provider],
    [4, name],
    [5, unsigned(permissionId)],
  );
}
