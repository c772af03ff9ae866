import type { SendBlockReason } from '../../../error/send_blocked';
import { jsonMember } from '../../../utils/json_member';
import { integerOrNull } from '../rpc/solana_answers';
import { token2022Program } from '../solana_programs';
import { extensionsIn, parsedTokenData } from './read_token_account';
import { type SolanaTransferFee, transferFeeAt } from './solana_transfer_fee';

/** Bytes that each extension of a mint adds to its token accounts. */
const accountBytes: Readonly<Record<string, number>> = {
  transferFeeConfig: 12,
  transferHook: 5,
  nonTransferable: 4,
  pausableConfig: 4,
};

/** A token, as the chain has it. */
export class SolanaMint {
  private constructor(
    readonly program: string,
    readonly decimals: number,
    readonly extensions: ReadonlyMap<string, unknown>,
  ) {}

  /** Null for anything but a mint. */
  static fromValue(value: unknown): SolanaMint | null {
    const data = parsedTokenData(value, 'mint');
    const decimals = integerOrNull(data?.info.decimals);
    return data && decimals !== null
      ? new SolanaMint(data.program, Number(decimals), extensionsIn(data.info))
      : null;
  }

  get hasTransferFee(): boolean {
    return this.extensions.has('transferFeeConfig');
  }

  /** Why nobody can send this token with the wallet. */
  get sendBlock(): SendBlockReason | null {
    if (this.extensions.has('nonTransferable')) {
      return 'nonTransferable';
    }
    const hook = jsonMember(this.extensions.get('transferHook'), 'programId');
    return typeof hook === 'string' ? 'transferHook' : null;
  }

  get embeddedMetadata(): { readonly name: string; readonly symbol: string } | null {
    const metadata = this.extensions.get('tokenMetadata');
    const name = jsonMember(metadata, 'name');
    const symbol = jsonMember(metadata, 'symbol');
    return typeof name === 'string' && typeof symbol === 'string'
      ? { name: name.trim(), symbol: symbol.trim() }
      : null;
  }

  /** In bytes, of which the deposit for an account depends. */
  get tokenAccountSize(): number {
    if (this.program !== token2022Program) {
      return 165;
    }
    return [...this.extensions.keys()].reduce((size, name) => size + (accountBytes[name] ?? 0), 170);
  }

  transferFeeAt(epoch: bigint): SolanaTransferFee | null {
    return transferFeeAt(this.extensions.get('transferFeeConfig'), epoch);
  }
}
