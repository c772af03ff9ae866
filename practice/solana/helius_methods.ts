/*
 * Answers with a fixed estimate of fees and with the history of an address, page by page. The
 * signature that ends a page serves as the token for the next.
 */
import type { RpcMethods } from '../servers/json_rpc';
import { readTokenAccount } from './describe_account';
import { describeTransaction } from './describe_transaction';
import { listIn, optionsIn } from './rpc_params';
import type { LandedTransaction } from './solana_chain';
import type { SolanaView } from './solana_view';

/** What Helius answers beyond a node's own methods. */
export function heliusMethods(view: SolanaView): RpcMethods {
  return {
    getPriorityFeeEstimate: () => ({
      priorityFeeLevels: { min: 0, low: 1000, medium: 4000, high: 6000.5, veryHigh: 90_000, unsafeMax: 9e9 },
    }),
    /** Newest first, with those that only changed what a wallet's token accounts hold. */
    getTransactionsForAddress(params) {
      const [address, options] = listIn(params);
      const { limit, paginationToken } = optionsIn(options);
      // Whoever receives tokens is often not named in the transaction, only their token account
      // is.
      const found = view.transactions.filter(
        (landed) => landed.addresses.some((one) => one === address) || paysTokens(landed, String(address)),
      );
      // Without a token findIndex gives -1, so the start is 0. With 5 found and a limit of 2, the
      // pages start at 0, 2 and 4, and the last has no token.
      const start = found.findIndex(({ wire }) => wire.signature === paginationToken) + 1;
      const page = found.slice(start, start + Number(limit));
      const hasMore = start + page.length < found.length;
      return {
        data: page.map((landed) => describeTransaction(landed, options, view.account)),
        paginationToken: hasMore ? page.at(-1)?.wire.signature : null,
      };
    },
  };
}

function paysTokens({ after, before }: LandedTransaction, owner: string): boolean {
  return after.some((account, index) => {
    const [now, earlier] = [account, before[index]].map((one) => one && readTokenAccount(one));
    // A closed token account has only its earlier state and a new one only its present state, so
    // the owner comes from whichever there is. A missing amount differs even from 0n, so opening
    // an empty account counts as well.
    return (now ?? earlier)?.owner === owner && now?.amount !== earlier?.amount;
  });
}
