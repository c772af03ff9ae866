/*
 * Reads all that staging a token payment needs from the chain in a single batch. The addresses are
 * derived first, and their order in the request is the key to the answers, which are told apart by
 * place alone. Whoever adds a call or an address has to change the reading below along with it.
 */
import { epochIn } from '../rpc/epoch_in';
import { answerValue, answerValues, chunksOf, confirmed, parsed, withoutData } from '../rpc/solana_answers';
import type { SolanaRpc } from '../rpc/solana_rpc';
import type { SolanaAccess } from '../solana_access';
import { SolanaAccountState } from '../solana_account_state';
import { tokenPrograms } from '../solana_programs';
import type { SolanaTokenAccount } from '../state/solana_token_account';
import { readTokenAccount } from '../tokens/read_token_account';

/** What the chain has of all who take part in a token's payment. */
export interface TokenTransferChain {
  readonly sender: SolanaAccountState | null;
  readonly epoch: bigint;
  readonly rentMinimum: bigint;
  /**
   * Left unread, as is the recipient's value, so that the stager decides what to refuse.
   */
  readonly mintValue: unknown;
  /** What lies at the recipient's address itself. */
  readonly recipientValue: unknown;
  /** The recipient's usual account for the token, if that is one of this program. */
  readonly usualAccounts: readonly {
    readonly program: string;
    readonly address: string;
    readonly value: unknown;
  }[];
  /** The wallet's accounts of this token. */
  readonly held: readonly SolanaTokenAccount[];
}

export async function readTokenTransferChain(
  access: SolanaAccess,
  rpc: SolanaRpc,
  mint: string,
  recipient: string,
): Promise<TokenTransferChain> {
  const { address, tokenAccounts } = access.state();
  const usual = await access.addresses.associatedOfBoth(mint, recipient);
  const own = await access.addresses.associatedOfBoth(mint, address);
  const known = [...tokenAccounts.values()].filter((account) => account.mint === mint);
  // The wallet's usual accounts are asked for even if its state doesn't know them yet. The set
  // keeps one that is in both lists from being counted twice.
  const sources = [...new Set([...own, ...known.map((account) => account.address)])];
  const rentCalls = access.rentMinimum.calls;
  // The order matters: sender, epoch, rent, then the accounts in chunks.
  const [senderAnswer, epochInfo, ...answers] = await rpc.batch([
    ['getAccountInfo', [address, withoutData]],
    ['getEpochInfo', [confirmed]],
    ...rentCalls,
    ...chunksOf([recipient, mint, ...usual, ...sources]).map(
      (chunk) => ['getMultipleAccounts', [chunk, parsed]] as const,
    ),
  ]);
  // Skips the rent answers and joins the chunks. `values` then begins with the usual accounts,
  // followed by the sources.
  const [recipientValue, mintValue, ...values] = answerValues(answers.slice(rentCalls.length));
  // With two usual accounts, `values[0]` and `values[1]` are theirs and `values[2]` is the first
  // source.
  return {
    sender: SolanaAccountState.fromValue(answerValue(senderAnswer)),
    epoch: epochIn(epochInfo),
    rentMinimum: access.rentMinimum.read(answers),
    mintValue,
    recipientValue,
    usualAccounts: tokenPrograms.map((program, place) => ({
      program,
      address: usual[place] ?? '',
      value: values[place],
    })),
    held: sources.flatMap((source, place) => {
      const account = readTokenAccount(source, values[usual.length + place]);
      // An account that is gone, has another owner or holds another token drops out, whatever the
      // wallet's state says of it.
      return account?.owner === address && account.mint === mint ? [account] : [];
    }),
  };
}
