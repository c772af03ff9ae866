/*
 * Tells landed transactions and simulated runs as a node does. describeTransaction joins the
 * message, in which accounts are numbers, with what came of running it, while describeInnerCalls
 * puts addresses in place of such numbers. Balances come from a run's lists of accounts before and
 * after, which follow the same order as its addresses.
 */
import { type Address, getBase58Decoder, type MaybeEncodedAccount } from '@solana/kit';
import type { InnerInstruction } from 'litesvm';
import { RpcError } from '../servers/json_rpc';
import { describeTokenAmount, readTokenAccount } from './describe_account';
import { lamportsOf } from './lamports';
import type { LandedTransaction } from './solana_chain';
import type { TransactionRun } from './solana_runtime';

type FindAccount = (address: Address) => MaybeEncodedAccount;

/** A transaction of the chain in the encoding "json". */
export function describeTransaction(landed: LandedTransaction, options: unknown, find: FindAccount): unknown {
  const { encoding, maxSupportedTransactionVersion: newest } = options as Readonly<Record<string, unknown>>;
  const { error, fee, slot, time, wire } = landed;
  const { header, instructions, lifetimeToken, staticAccounts, version } = wire.message;
  if (encoding !== 'json') {
    throw new RpcError(-32602, `This node doesn't tell transactions in the encoding ${encoding}`);
  }
  // Legacy transactions are told to everybody. Others need a caller that names a newest version,
  // whichever it is.
  if (version !== 'legacy' && newest === undefined) {
    throw new RpcError(-32015, `Transaction version (${version}) is not supported by the requesting client`);
  }
  // False or undefined when the message has no lookups, and spreading either below adds no member.
  const lookups = 'addressTableLookups' in wire.message && wire.message.addressTableLookups;
  // Only addresses written in the message itself stand in accountKeys. Those from lookup tables
  // are in meta.loadedAddresses, and the numbers count on into them: with 3 static keys, number 3
  // is the first loaded address.
  const message = {
    accountKeys: staticAccounts,
    header: {
      numRequiredSignatures: header.numSignerAccounts,
      numReadonlySignedAccounts: header.numReadonlySignerAccounts,
      numReadonlyUnsignedAccounts: header.numReadonlyNonSignerAccounts,
    },
    instructions: instructions.map(
      ({ accountIndices = [], data = new Uint8Array(), programAddressIndex }) => ({
        programIdIndex: programAddressIndex,
        accounts: accountIndices,
        data: getBase58Decoder().decode(data),
        stackHeight: 1,
      }),
    ),
    recentBlockhash: lifetimeToken,
    ...(lookups && {
      addressTableLookups: lookups.map(({ lookupTableAddress, readonlyIndexes, writableIndexes }) => ({
        accountKey: lookupTableAddress,
        readonlyIndexes,
        writableIndexes,
      })),
    }),
  };
  // The index is that of the outer instruction. Those that called nothing are dropped without
  // renumbering: if just the second of two made calls, the list has one entry with index 1.
  const innerInstructions = landed.innerInstructions.flatMap((calls, index) =>
    calls.length === 0 ? [] : { index, instructions: calls.map(describeCall) },
  );
  return {
    slot,
    blockTime: time,
    ...(newest !== undefined && { version }),
    transaction: { signatures: wire.signatures, message },
    meta: {
      err: error,
      status: error === null ? { Ok: null } : { Err: error },
      fee,
      innerInstructions,
      ...describeBalances(landed, find),
      logMessages: landed.logs,
      computeUnitsConsumed: landed.unitsConsumed,
      rewards: [],
    },
  };
}

/** What simulations and transactions tell alike. */
export function describeBalances({ after, before, loaded }: TransactionRun, find: FindAccount) {
  // An account that doesn't exist yet, or no longer, counts as 0 lamports, so both lists keep
  // their length and places.
  return {
    preBalances: before.map(lamportsOf),
    postBalances: after.map(lamportsOf),
    preTokenBalances: tokenBalancesOf(before, find),
    postTokenBalances: tokenBalancesOf(after, find),
    loadedAddresses: loaded,
  };
}

/** What the programs called in turn, with addresses in place of their numbers. */
export function describeInnerCalls({ addresses, innerInstructions }: TransactionRun) {
  return innerInstructions.flatMap((calls, index) => {
    // The numbers may point past the static accounts, so "addresses" must have the loaded ones as
    // well.
    const instructions = calls.map(describeCall).map(({ accounts, programIdIndex, ...rest }) => ({
      programId: addresses[programIdIndex],
      accounts: accounts.map((account) => addresses[account]),
      ...rest,
    }));
    return calls.length === 0 ? [] : { index, instructions };
  });
}

function describeCall(call: InnerInstruction) {
  const instruction = call.instruction();
  return {
    programIdIndex: instruction.programIdIndex(),
    accounts: [...instruction.accounts()],
    data: getBase58Decoder().decode(instruction.data()),
    stackHeight: call.stackHeight(),
  };
}

function tokenBalancesOf(accounts: readonly MaybeEncodedAccount[], find: FindAccount) {
  // Accounts without tokens are left out, so each entry carries its place in the whole list: a
  // wallet followed by its token account gives one entry with accountIndex 1. Mints are looked up
  // through "find" and not in the run.
  return accounts.flatMap((account, accountIndex) => {
    const token = readTokenAccount(account);
    return token && account.exists
      ? {
          accountIndex,
          mint: token.mint,
          owner: token.owner,
          programId: account.programAddress,
          uiTokenAmount: describeTokenAmount(token.amount, find(token.mint)),
        }
      : [];
  });
}
