import { bytesToHex } from '@noble/hashes/utils.js';
import { sha256 } from '#/core/crypto/sha256';

/** A transaction as nodes and indexers show it. Addresses are in hexadecimal, with "41" before them. */
export interface TronTransactionJson {
  readonly contract: readonly [
    {
      readonly type: string;
      readonly parameter: { readonly value: TronContractJson; readonly type_url: string };
    },
  ];
  readonly fee_limit: number;
  readonly ref_block_bytes: string;
  readonly ref_block_hash: string;
  readonly expiration: number;
  readonly timestamp: number;
}

export interface TronContractJson {
  readonly owner_address: string;
  readonly to_address?: string;
  readonly amount?: number;
  readonly contract_address?: string;
  readonly call_value?: number;
  readonly data?: string;
}

interface SentTransaction {
  readonly txId: string;
  readonly raw: TronTransactionJson;
  /** Who has signed it, in hexadecimal. */
  readonly signer: string;
  /** How much bandwidth it needs. */
  readonly size: number;
}

interface TransactionMessage {
  getRawData(): { serializeBinary(): Uint8Array; getContractList(): readonly [{ getType(): number }] };
  getSignatureList_asU8(): readonly Uint8Array[];
}

const types: Readonly<Record<number, string>> = { 1: 'TransferContract', 31: 'TriggerSmartContract' };

/** Reads what a wallet has sent with another library than the wallet's own. Throws for what that can't read. */
export async function decodeTronTransaction(hexadecimal: string): Promise<SentTransaction> {
  // Large, and needed by few tests.
  const { utils } = await import('tronweb');
  const { TronWebProto } = globalThis as unknown as {
    TronWebProto: { Transaction: { deserializeBinary(bytes: Uint8Array): TransactionMessage } };
  };
  const bytes = Buffer.from(hexadecimal, 'hex');
  const message = TronWebProto.Transaction.deserializeBinary(bytes);
  const raw = message.getRawData();
  const rawBytes = raw.serializeBinary();
  const type = types[raw.getContractList()[0].getType()] ?? 'none of the known types';
  const [signature = new Uint8Array()] = message.getSignatureList_asU8();
  const txId = bytesToHex(sha256(rawBytes));
  return {
    txId,
    raw: utils.deserializeTx.deserializeTransaction(type, bytesToHex(rawBytes)),
    signer: utils.crypto.ecRecover(txId, bytesToHex(signature)).toLowerCase(),
    size: bytes.length + 64,
  };
}
