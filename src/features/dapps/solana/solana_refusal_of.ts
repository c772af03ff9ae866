/*
 * Decides for a single effect of a transaction whether it would cost the wallet its account,
 * tokens or stake for good, or make the transaction unreadable or unexpiring. It depends on
 * nothing but its two arguments.
 */
import { isAssociatedTokenAccount } from '#/core/wallet/solana/is_associated_token_account';
import { systemProgram } from '#/core/wallet/solana/solana_programs';
import type { SolanaEffect } from './effects/solana_effect';
import type { SolanaRefusalReason } from './solana_dapp_refusal';

/** Why the wallet never signs for such an effect; null when it may. */
export function solanaRefusalOf(effect: SolanaEffect, wallet: string): SolanaRefusalReason | null {
  switch (effect.kind) {
    case 'createAccount':
      // It can get room for data, too, and then never pays again.
      return effect.newAccount === wallet ? 'takesAccount' : null;
    // Assigning the account to the system program leaves it what an ordinary wallet is, so that
    // may pass.
    case 'assign':
      return effect.account === wallet && effect.owner !== systemProgram ? 'takesAccount' : null;
    case 'allocate':
      return effect.account === wallet && effect.space !== 0n ? 'takesAccount' : null;
    case 'nonce':
      return 'durableNonce';
    case 'unreadable':
      return 'malformed';
    // A null `newAuthority` gives the authority to nobody, which isn't handing it over.
    case 'setAuthority':
      return effect.authority === wallet && effect.newAuthority !== null && effect.newAuthority !== wallet
        ? 'handsOverAuthority'
        : null;
    case 'upgrade':
    case 'close':
    case 'takeExcess':
      return effect.authority === wallet && effect.destination !== wallet ? 'closesToOther' : null;
    // Fees may go to the wallet's own associated token account for that mint, though its address
    // differs from the wallet's.
    case 'takeFees':
      return effect.authority === wallet && !isAssociatedTokenAccount(effect.destination, effect.mint, wallet)
        ? 'closesToOther'
        : null;
    // Where the effect names no authority, the wallet is presumed to be it, so doubt leads to a
    // refusal.
    case 'stakeAuthorize':
      return (effect.authority ?? wallet) === wallet && effect.newAuthority !== wallet
        ? 'handsOverStake'
        : null;
    case 'stakeLockup':
      return (effect.custodian ?? wallet) === wallet ? 'handsOverStake' : null;
    case 'stakeWithdraw':
      return effect.signers.includes(wallet) && effect.destination !== wallet ? 'withdrawsStake' : null;
    default:
      return null;
  }
}
