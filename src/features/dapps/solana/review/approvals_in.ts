import type { Asset } from '#/core/assets/asset';
import type { SolanaApproveEffect, SolanaEffect } from '../effects/solana_effect';
import { SolanaDappRefusal } from '../solana_dapp_refusal';
import type { OwnAccounts } from './own_accounts';
import type { SolanaApproval } from './solana_transaction_review';
import { type TokenBalance, tokensAt } from './token_balance';
import { tokenFor } from './token_for';

const unlimitedApprovalFloor = 2n ** 63n;

interface ApprovalScope {
  readonly accountKeys: readonly string[];
  readonly balances: readonly TokenBalance[];
  readonly own: Pick<OwnAccounts, 'tokenIn'>;
  /** How many of the effects are the page's own. The others are of calls that programs make. */
  readonly ownCount: number;
  readonly tokens: readonly Asset[];
  readonly wallet: string;
}

/**
 * Who may spend the wallet's tokens, and how much. A page could have moved all of a token to an account where no row would name
 * it, so that isn't signed.
 */
export function approvalsIn(
  effects: readonly SolanaEffect[],
  { wallet, ...scope }: ApprovalScope,
): readonly SolanaApproval[] {
  return effects.flatMap((effect, place) => {
    if (effect.kind !== 'approve' || effect.owner !== wallet || effect.amount === 0n) {
      return [];
    }
    const approval = approvalOf(effect, place, scope);
    if (approval.mint === null && place < scope.ownCount) {
      throw new SolanaDappRefusal('malformed', effect.source);
    }
    return approval;
  });
}

export function solanaApprovalIsUnlimited(amount: bigint): boolean {
  return amount >= unlimitedApprovalFloor;
}

function approvalOf(
  { amount, decimals, delegate, mint, source }: SolanaApproveEffect,
  place: number,
  { accountKeys, balances, own, tokens }: Omit<ApprovalScope, 'wallet'>,
): SolanaApproval {
  const token = own.tokenIn(source, place, mint ?? undefined);
  const ofMint = mint ?? token?.mint ?? null;
  return {
    delegate,
    amount,
    unlimited: solanaApprovalIsUnlimited(amount),
    held: tokensAt(source, balances, accountKeys)?.amount ?? null,
    mint: ofMint,
    decimals: decimals ?? token?.decimals ?? null,
    asset: ofMint === null ? null : tokenFor(ofMint, tokens),
  };
}
