/*
 * Takes a transaction from its blockhash to the chain. Sending and simulating both read the wire
 * text first and then ask the view two things: refusalOf, whether something speaks against taking
 * it, and simulate, what running it would do. Only sendTransaction submits, and it answers with
 * the signature, not with an outcome.
 */
import type { Address } from '@solana/kit';
import { isJsonObject } from '#/core/utils/json_object';
import { RpcError, type RpcMethods } from '../servers/json_rpc';
import { describeAccount } from './describe_account';
import { describeBalances, describeInnerCalls } from './describe_transaction';
import { feeOf } from './lamports';
import { listIn, optionsIn, textsIn } from './rpc_params';
import type { TransactionRun } from './solana_runtime';
import type { SolanaView } from './solana_view';
import { readWireTransaction, type WireTransaction } from './wire_transaction';

/** In millionths of a lamport for each unit of work. */
const usualPriorityFee = 5000;

/** All that a payment takes, from its price to its way out. */
export function sendingMethods(view: SolanaView): RpcMethods {
  return {
    getLatestBlockhash: () => view.inContext(view.latestBlockhash),
    // Oldest first: at slot 100 these are 98, 99 and 100.
    getRecentPrioritizationFees: () =>
      [2, 1, 0].map((age) => ({ slot: view.slot - age, prioritizationFee: usualPriorityFee })),
    isBlockhashValid: (params) => view.inContext(view.knowsBlockhash(String(listIn(params)[0]))),
    sendTransaction(params) {
      const [text, options] = listIn(params);
      const { encoding, skipPreflight } = optionsIn(options);
      const wire = readWireTransaction(text, encoding);
      if (skipPreflight !== true) {
        checkFirst(view, wire);
      }
      // After checkFirst this holds anyway. With skipPreflight, an unsigned or refused transaction
      // is dropped here without a word, and the caller still gets its signature.
      if (isSigned(wire) && !view.refusalOf(wire)) {
        view.submit(wire);
      }
      return wire.signature;
    },
    simulateTransaction(params) {
      const [text, options] = listIn(params);
      const { accounts, encoding, innerInstructions, replaceRecentBlockhash, sigVerify } = optionsIn(options);
      const wire = readWireTransaction(text, encoding);
      const run = view.simulate(wire, { checksSignatures: sigVerify === true });
      // A caller who wants the blockhash replaced isn't told of refusals. Otherwise a refusal
      // outranks what the run itself ran into.
      const error = (replaceRecentBlockhash === true ? null : view.refusalOf(wire)) ?? run.error;
      return view.inContext({
        err: error,
        logs: run.logs,
        unitsConsumed: run.unitsConsumed,
        accounts: isJsonObject(accounts) ? accountsAfter(view, { ...run, error }, accounts) : null,
        fee: error === null ? feeOf(run) : null,
        ...describeBalances(run, view.account),
        innerInstructions: innerInstructions === true ? describeInnerCalls(run) : null,
        replacementBlockhash: replaceRecentBlockhash === true ? view.latestBlockhash : null,
      });
    },
  };
}

/** Throws what a node answers that tries a transaction before it passes it on. */
function checkFirst(view: SolanaView, wire: WireTransaction): void {
  // Without all signatures nothing is run. A signature that is there but wrong shows up as the
  // run's error, and both end in the same answer.
  const run = isSigned(wire) ? view.simulate(wire, { checksSignatures: true }) : null;
  if (!run || run.error === 'SignatureFailure') {
    throw new RpcError(-32003, 'Transaction signature verification failure');
  }
  const refusal = view.refusalOf(wire);
  const error = refusal ?? run.error;
  if (error) {
    // A refused transaction counts as never run, so the logs and units of the simulation are
    // withheld.
    const { logs, unitsConsumed } = refusal ? { logs: [], unitsConsumed: 0 } : run;
    const data = { err: error, logs, unitsConsumed, accounts: null };
    throw new RpcError(-32002, `Transaction simulation failed: ${JSON.stringify(error)}`, data);
  }
}

function isSigned({ transaction }: WireTransaction): boolean {
  // Tells only whether each signature is there, not whether it is right.
  return Object.values(transaction.signatures).every((signature) => signature !== null);
}

function accountsAfter(
  view: SolanaView,
  { addresses: touched, after, error }: TransactionRun,
  wishes: Readonly<Record<string, unknown>>,
) {
  // For an address that the run didn't touch, indexOf gives -1 and the lookup undefined, so the
  // chain's present account is told instead. After an error there is a null for each address,
  // which keeps the list's length.
  return textsIn<Address>(wishes.addresses).map((address) =>
    error === null
      ? describeAccount(after[touched.indexOf(address)] ?? view.account(address), wishes, view.account)
      : null,
  );
}
