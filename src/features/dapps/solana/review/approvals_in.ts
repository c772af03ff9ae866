import type { Asset } from '#/core/assets/asset';
import type { SolanaApproveEffect, SolanaEffect } from '../effects/solana_effect';
import { isFixedAccount } from './is_fixed_account';
import type { SolanaApproval } from './solana_transaction_review';
import type { TokenBalance } from './token_balance';
import { tokenFor } from './token_for';

const unlimitedApprovalFloor = 2n ** 63n;

interface ApprovalScope {
  readonly accountKeys: readonly string[];
  /** First those after the transaction: on the way an account can be opened anew for another token. */
  readonly balances: readonly TokenBalance[];
  readonly tokens: readonly Asset[];
  readonly wallet: string;
}

/** Who may spend the wallet's tokens, and how much. */
export function approvalsIn(
  effects: readonly SolanaEffect[],
  { wallet, ...scope }: ApprovalScope,
): readonly SolanaApproval[] {
  return effects
    .filter((effect) => effect.kind === 'approve')
    .filter(({ amount, owner }) => owner === wallet && amount > 0n)
    .map((effect) => approvalOf(effect, scope));
}

export function solanaApprovalIsUnlimited(amount: bigint): boolean {
  return amount >= unlimitedApprovalFloor;
}

function approvalOf(
  { amount, decimals, delegate, mint, source }: SolanaApproveEffect,
  { accountKeys, balances, tokens }: Omit<ApprovalScope, 'wallet'>,
): SolanaApproval {
  const place = accountKeys.indexOf(source);
  const found = place < 0 ? undefined : balances.find(({ accountIndex }) => accountIndex === place);
  const balance = found && (mint === found.mint || isFixedAccount(source, found)) ? found : undefined;
  const ofMint = mint ?? balance?.mint ?? null;
  return {
    delegate,
    amount,
    unlimited: solanaApprovalIsUnlimited(amount),
    held: found?.amount ?? null,
    mint: ofMint,
    decimals: decimals ?? balance?.decimals ?? null,
    asset: ofMint === null ? null : tokenFor(ofMint, tokens),
  };
}
