import type { JsonObject } from '../../../utils/json_object';
import { JsonRecord } from '../../../utils/json_record';

/** Where a wallet's tokens of one mint lie. Most wallets have one for each mint, but there can be more. */
export interface SolanaTokenAccount {
  readonly address: string;
  readonly mint: string;
  /** The wallet. */
  readonly owner: string;
  /** Which of the two token programs has it. */
  readonly program: string;
  readonly amount: bigint;
  readonly decimals: number;
  /** The token's issuer stopped it. */
  readonly frozen: boolean;
  /** It takes confidential payments only. */
  readonly confidential: boolean;
}

/** Whether nothing changed that people or payments would notice. */
export function isSameTokenAccount(one: SolanaTokenAccount, other: SolanaTokenAccount | undefined): boolean {
  return (
    one.address === other?.address &&
    one.mint === other.mint &&
    one.owner === other.owner &&
    one.amount === other.amount &&
    one.frozen === other.frozen &&
    one.confidential === other.confidential
  );
}

export function solanaTokenAccountToJson(account: SolanaTokenAccount): JsonObject {
  const { address, amount, confidential, decimals, frozen, mint, owner, program } = account;
  return {
    address,
    mint,
    owner,
    program,
    amount: String(amount),
    decimals,
    ...(frozen && { frozen }),
    ...(confidential && { confidential }),
  };
}

export function solanaTokenAccountFromJson(json: unknown): SolanaTokenAccount {
  const record = new JsonRecord(json);
  return {
    address: record.text('address'),
    mint: record.text('mint'),
    owner: record.text('owner'),
    program: record.text('program'),
    amount: record.amount('amount'),
    decimals: record.integer('decimals'),
    frozen: record.flagOrNull('frozen') ?? false,
    confidential: record.flagOrNull('confidential') ?? false,
  };
}
