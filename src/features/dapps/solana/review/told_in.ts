/*
 * Gathers the parts of a review that come from instructions rather than from balances. Approvals,
 * upgrades and endings are read from the merged effects, so what a called program does counts too.
 * Memos come from the transaction's own effects, and the flags for unknown programs and stake from
 * the transaction itself. The helpers get the scope's balances, tokens and accounts passed
 * through.
 */
import type { Asset } from '#/core/assets/asset';
import type { SolanaDappTransaction } from '../decode_solana_dapp_transaction';
import type { SolanaEffect } from '../effects/solana_effect';
import { approvalsIn } from './approvals_in';
import { endingsIn } from './endings_in';
import { hasUnreadStep } from './has_unread_step';
import { movesStake } from './moves_stake';
import type { OwnAccounts } from './own_accounts';
import type { SolanaTransactionReview } from './solana_transaction_review';
import type { TokenBalance } from './token_balance';
import { usesUnknownProgram } from './uses_unknown_program';

interface ToldScope {
  /** The page's own, and then those of the calls that programs make. */
  readonly effects: readonly SolanaEffect[];
  /** First those after the transaction: on the way an account can be opened anew for another token. */
  readonly balances: readonly TokenBalance[];
  readonly own: Pick<OwnAccounts, 'tokenIn'>;
  readonly tokens: readonly Asset[];
  readonly wallet: string;
}

type Told = Pick<
  SolanaTransactionReview,
  'approvals' | 'endings' | 'memos' | 'movesStake' | 'upgrades' | 'usesUnknownProgram'
>;

/** What instructions do that no balance shows. */
export function toldIn(transaction: SolanaDappTransaction, { effects, wallet, ...scope }: ToldScope): Told {
  // `ownCount` is where the page's own effects end in the merged list, which therefore has to
  // begin with exactly these: with 3 own and 2 from calls, it is 3 of 5.
  const { accountKeys, effects: ownEffects } = transaction;
  return {
    approvals: approvalsIn(effects, { ...scope, accountKeys, ownCount: ownEffects.length, wallet }),
    upgrades: effects.flatMap((effect) =>
      effect.kind === 'upgrade' && effect.authority === wallet ? effect.program : [],
    ),
    endings: endingsIn(effects, { accountKeys, balances: scope.balances, wallet }),
    memos: transaction.effects
      .flatMap((effect) => (effect.kind === 'memo' ? effect.text.trim() : []))
      .filter((text) => text !== ''),
    usesUnknownProgram: usesUnknownProgram(transaction, wallet) || hasUnreadStep(transaction, wallet),
    movesStake: movesStake(transaction, wallet),
  };
}
