/*
 * Finds the token account that a payment goes to, and whether it has to be opened first. An
 * address that is itself a token account is used directly; any other is taken for a wallet, whose
 * usual account under the mint's program is looked up. Accounts that would receive wrongly or not
 * at all end in a `SendBlockedException` with its own reason.
 */
import { SendBlockedException } from '../../../error/send_blocked';
import { SolanaAccountState } from '../solana_account_state';
import { readTokenAccount } from '../tokens/read_token_account';
import { SolanaMint } from '../tokens/solana_mint';
import type { SolanaTokenTransfer } from './solana_send_plan';
import type { SolanaSendOrder } from './staged_solana_send';
import type { TokenTransferChain } from './token_transfer_chain';

interface Destination extends Pick<SolanaTokenTransfer, 'destination' | 'openFor'> {
  /** What somebody has sent to the account before it is opened. */
  readonly prefunded: bigint;
}

/** The token account that receives: the recipient's usual one, or the one whose own address was given. */
export function tokenDestination(
  { recipientValue, usualAccounts }: TokenTransferChain,
  { asset, recipient }: SolanaSendOrder,
  { mint, program }: Pick<SolanaTokenTransfer, 'mint' | 'program'>,
): Destination {
  // Comes first, so that a mint's address isn't taken for a wallet further down.
  if (SolanaMint.fromValue(recipientValue)) {
    throw new SendBlockedException('That address is a token mint, not a wallet', 'mintAddress');
  }
  // Whoever owns the given account isn't checked: the address itself was asked for.
  const given = readTokenAccount(recipient, recipientValue);
  if (given) {
    if (given.mint !== mint) {
      throw new SendBlockedException('That address is an account for another token', 'otherTokenAccount');
    }
    if (given.confidential) {
      throw new SendBlockedException('That account takes only confidential transfers', 'confidentialOnly');
    }
    return { destination: recipient, openFor: null, prefunded: 0n };
  }
  const usual = usualAccounts.find((account) => account.program === program);
  // A mistake in the program and not in the order, hence a `TypeError`.
  if (!usual) {
    throw new TypeError(`${program} is no token program`);
  }
  const state = SolanaAccountState.fromValue(usual.value);
  // Nothing there, or only SOL that somebody sent: in both cases the token account is still to be
  // opened for the recipient. A gift of 1_000_000 lamports is passed on as `prefunded` and lowers
  // the deposit.
  if (!state || state.isPlainWallet) {
    return { destination: usual.address, openFor: recipient, prefunded: state?.lamports ?? 0n };
  }
  const account = readTokenAccount(usual.address, usual.value);
  // The address is derived from the recipient, but the account's owner may have changed since.
  // Data that can't be read as a token account is refused here as well.
  if (account?.owner !== recipient) {
    throw new SendBlockedException(
      `The recipient's account for ${asset.ticker} belongs to another wallet`,
      'accountOwnerChanged',
    );
  }
  if (account.confidential) {
    throw new SendBlockedException(
      "The recipient's account takes only confidential transfers",
      'confidentialOnly',
    );
  }
  return { destination: usual.address, openFor: null, prefunded: 0n };
}
