import { bytesToHex } from '@noble/hashes/utils.js';
import { tronAddressBytes } from '../../address/codecs/tron_address';
import { sha256 } from '../../crypto/sha256';
import { protoMessage } from './proto_message';
import type { TronRefBlock } from './tron_ref_block';

const lifetimeMs = 300_000;
/** The chain counts this much for the result that it adds. */
const resultBytes = 64;
const signatureBytes = 65;

export interface TronTransferContract {
  /** TRX, or a token of the chain itself (TRC-10). */
  readonly type: 'TransferContract' | 'TransferAssetContract';
  readonly to: string;
  readonly amount: bigint;
}

export interface TronContractTrigger {
  readonly type: 'TriggerSmartContract';
  readonly contract: string;
  readonly data: Uint8Array;
  /** In sun. */
  readonly callValue: bigint;
}

/** What is signed. */
export interface TronRawTransaction {
  readonly bytes: Uint8Array;
  readonly contract: TronTransferContract | TronContractTrigger;
  readonly expirationMs: number;
  /** Null for what isn't a call. */
  readonly feeLimitSun: bigint | null;
}

interface TransactionPlan {
  readonly owner: string;
  readonly contract: (TronTransferContract & { readonly type: 'TransferContract' }) | TronContractTrigger;
  readonly block: TronRefBlock;
  readonly timestampMs: number;
  readonly feeLimitSun?: bigint;
}

export interface SignedTronTransaction {
  readonly raw: TronRawTransaction;
  readonly txId: string;
  readonly signature: Uint8Array;
}

/** It expires by the chain's clock, not by this device's. */
export function buildTronTransaction(plan: TransactionPlan): TronRawTransaction {
  const { block, contract, feeLimitSun = null, owner, timestampMs } = plan;
  const expirationMs = block.timestampMs + lifetimeMs;
  const isTransfer = contract.type === 'TransferContract';
  const ownerBytes = tronAddressBytes(owner);
  const value = isTransfer
    ? protoMessage([1, ownerBytes], [2, tronAddressBytes(contract.to)], [3, contract.amount])
    : protoMessage(
        [1, ownerBytes],
        [2, tronAddressBytes(contract.contract)],
        [3, contract.callValue],
        [4, contract.data],
      );
  const parameter = protoMessage([1, `type.googleapis.com/protocol.${contract.type}`], [2, value]);
  const bytes = protoMessage(
    [1, block.refBlockBytes],
    [4, block.refBlockHash],
    [8, BigInt(expirationMs)],
    [11, protoMessage([1, isTransfer ? 1n : 31n], [2, parameter])],
    [14, BigInt(timestampMs)],
    [18, feeLimitSun ?? 0n],
  );
  return { bytes, contract, expirationMs, feeLimitSun };
}

export function tronTransactionId(raw: Uint8Array): string {
  return bytesToHex(sha256(raw));
}

/** As nodes take it. */
export function tronTransactionHex({ raw, signature }: SignedTronTransaction): string {
  return bytesToHex(protoMessage([1, raw.bytes], [2, signature]));
}

/** How much bandwidth it needs once it is signed. */
export function tronSignedBandwidthBytes({ bytes }: TronRawTransaction): number {
  return protoMessage([1, bytes], [2, new Uint8Array(signatureBytes)]).length + resultBytes;
}
