import { base64 } from '@scure/base';
import { FormatException } from '#/toolkit/format_exception';
import { isJsonObject } from '../../utils/json_object';
import { integerOrNull } from './rpc/solana_answers';
import { isSolanaTokenProgram, systemProgram } from './solana_programs';

/** An account as a node tells of it. */
export class SolanaAccountState {
  private constructor(
    readonly lamports: bigint,
    /** The program that has it. */
    readonly owner: string,
    /** The bytes of its data. */
    readonly space: number,
  ) {}

  /** Null for an account that doesn't exist. */
  static fromValue(value: unknown): SolanaAccountState | null {
    if ((value ?? null) === null) {
      return null;
    }
    const { data, lamports, owner, space } = isJsonObject(value) ? value : {};
    const balance = integerOrNull(lamports);
    if (balance === null || balance !== BigInt.asUintN(64, balance) || typeof owner !== 'string') {
      throw new FormatException('not a Solana account');
    }
    const size = integerOrNull(space);
    return new SolanaAccountState(balance, owner, size === null ? bytesIn(data).length : Number(size));
  }

  /** Only such an account pays fees. */
  get isPlainWallet(): boolean {
    return this.owner === systemProgram && this.space === 0;
  }

  get isTokenAccount(): boolean {
    return isSolanaTokenProgram(this.owner);
  }
}

/** An account's data where the node sent it in Base64; of anything else no bytes. */
export function bytesIn(data: unknown): Uint8Array {
  if (Array.isArray(data) && data.length === 2 && typeof data[0] === 'string' && data[1] === 'base64') {
    return base64.decode(data[0]);
  }
  return new Uint8Array();
}
