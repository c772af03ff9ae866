/*
 * Finds landed transactions by signature or address and tells what became of them. The view lists
 * them newest first, and the paging relies on that order. How many slots have passed since a
 * transaction landed decides both its stage and whether its status is still at hand.
 */
import type { RpcMethods } from '../servers/json_rpc';
import { describeTransaction } from './describe_transaction';
import { listIn, optionsIn, textsIn } from './rpc_params';
import type { LandedTransaction } from './solana_chain';
import type { SolanaView } from './solana_view';

/** Older outcomes have to be searched for in the history. */
const recentSlots = 300;
/**
 * After 31 slots a transaction is still "confirmed", after 32 it is "finalized".
 */
const slotsUntilFinal = 32;
const mostSignatures = 1000;

/** What became of transactions. */
export function historyMethods(view: SolanaView): RpcMethods {
  const stageOf = ({ slot }: LandedTransaction) =>
    view.slot - slot < slotsUntilFinal ? 'confirmed' : 'finalized';
  return {
    getSignatureStatuses(params) {
      const [signatures, options] = listIn(params);
      const { searchTransactionHistory: searches } = optionsIn(options);
      return view.inContext(
        textsIn(signatures).map((signature) => {
          const landed = view.landed(signature);
          // Beyond 300 slots an outcome looks like an unknown signature unless the caller asks for
          // the history. The null keeps the place, so answers line up with the signatures asked
          // for.
          if (!landed || (searches !== true && view.slot - landed.slot > recentSlots)) {
            return null;
          }
          const { error, slot } = landed;
          const status = error === null ? { Ok: null } : { Err: error };
          const isFinal = stageOf(landed) === 'finalized';
          const confirmations = isFinal ? null : view.slot - slot;
          return { slot, confirmations, err: error, status, confirmationStatus: stageOf(landed) };
        }),
      );
    },
    getSignaturesForAddress(params) {
      const [address, options] = listIn(params);
      const { before, limit = mostSignatures, until } = optionsIn(options);
      const own = view.transactions.filter(({ addresses }) => addresses.some((one) => one === address));
      // A signature of another address is a place in the whole chain too.
      const start = view.transactions.findIndex(({ wire }) => wire.signature === before) + 1;
      // Holds "before" itself and all that is newer. If it stands at index 2, three transactions
      // are left out; if it is missing or unknown, none.
      const later = new Set(view.transactions.slice(0, start));
      const end = own.findIndex(({ wire }) => wire.signature === until);
      // "until" is left out as well. When it isn't found, end is -1, which slice would take as
      // "all but the last", hence undefined. The limit comes last, so it counts only what is
      // really told.
      return own
        .slice(0, end < 0 ? undefined : end)
        .filter((landed) => !later.has(landed))
        .slice(0, Number(limit))
        .map((landed) => ({
          signature: landed.wire.signature,
          slot: landed.slot,
          err: landed.error,
          memo: null,
          blockTime: landed.time,
          confirmationStatus: stageOf(landed),
        }));
    },
    getTransaction(params) {
      const [signature, options] = listIn(params);
      const landed = view.landed(String(signature));
      return landed && describeTransaction(landed, options, view.account);
    },
  };
}
