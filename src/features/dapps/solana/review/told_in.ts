import type { Asset } from '#/core/assets/asset';
import type { SolanaDappTransaction } from '../decode_solana_dapp_transaction';
import type { SolanaEffect } from '../effects/solana_effect';
import { approvalsIn } from './approvals_in';
import { hasUnreadStep } from './has_unread_step';
import { movesStake } from './moves_stake';
import type { SolanaTransactionReview } from './solana_transaction_review';
import type { TokenBalance } from './token_balance';
import { usesUnknownProgram } from './uses_unknown_program';

interface ToldScope {
  /** Also those of the calls that programs make. */
  readonly effects: readonly SolanaEffect[];
  readonly balances: readonly TokenBalance[];
  readonly tokens: readonly Asset[];
  readonly wallet: string;
}

type Told = Pick<
  SolanaTransactionReview,
  'approvals' | 'memos' | 'movesStake' | 'upgrades' | 'usesUnknownProgram'
>;

/** What instructions do that no balance shows. */
export function toldIn(
  transaction: SolanaDappTransaction,
  { balances, effects, tokens, wallet }: ToldScope,
): Told {
  return {
    approvals: approvalsIn(effects, { accountKeys: transaction.accountKeys, balances, tokens, wallet }),
    upgrades: effects.flatMap((effect) =>
      effect.kind === 'upgrade' && effect.authority === wallet ? effect.program : [],
    ),
    memos: transaction.effects
      .flatMap((effect) => (effect.kind === 'memo' ? effect.text.trim() : []))
      .filter((text) => text !== ''),
    usesUnknownProgram: usesUnknownProgram(transaction, wallet) || hasUnreadStep(transaction, wallet),
    movesStake: movesStake(transaction, wallet),
  };
}
