import { hexToBytes } from '@noble/hashes/utils.js';
import { FormatException } from '#/toolkit/format_exception';
import { jsonMember } from '../../utils/json_member';
import { isJsonObject, type JsonObject } from '../../utils/json_object';
import { tronInteger } from './tron_integer';

/** The chain's latest block. A transaction names it, and expires some time after it. */
export interface TronRefBlock {
  readonly number: number;
  readonly timestampMs: number;
  readonly refBlockBytes: Uint8Array;
  readonly refBlockHash: Uint8Array;
}

export function parseTronBlock(answer: JsonObject): TronRefBlock {
  const header = jsonMember(answer, 'block_header', 'raw_data');
  const { blockID } = answer;
  if (!isJsonObject(header) || typeof blockID !== 'string' || !/^[0-9a-f]{64}$/i.test(blockID)) {
    throw new FormatException('not a TRON block');
  }
  const id = hexToBytes(blockID);
  return {
    number: Number(tronInteger(header.number)),
    timestampMs: Number(tronInteger(header.timestamp)),
    refBlockBytes: id.subarray(6, 8),
    refBlockHash: id.subarray(8, 16),
  };
}
