/*
 * Compiles steps into a transaction, tries it on a test chain and reviews the outcome. A list
 * among the steps stands for one call to a program that makes those instructions itself. The
 * page's transaction then holds just that call, while a flattened one is run in its place.
 * `callOf` declares the accounts of the call, and `asCalled` rewrites the trial so that it fits
 * the page's transaction.
 */
import { base58 } from '@scure/base';
import {
  AccountRole,
  type Address,
  createNoopSigner,
  type Instruction,
  isSignerRole,
  isWritableRole,
} from '@solana/kit';
import { unusedSolanaAddress } from '#/core/address/codecs/unused_solana_address';
import { jsonMember } from '#/core/utils/json_member';
import { isJsonObject } from '#/core/utils/json_object';
import type { SolanaDappTrial } from '#/core/wallet/solana/dapp/solana_dapp_reads';
import { oneSol, startSolanaWorld, usdc } from '#/core/wallet/solana/testing/solana_world';
import {
  decodeSolanaDappTransaction,
  parseSolanaDappTransaction,
} from '../solana/decode_solana_dapp_transaction';
import { reviewSolanaDappTransaction } from '../solana/review/review_solana_dapp_transaction';
import { solanaPageTransaction } from './solana_page_transaction';

/** What a page asks for, or what a program does that no wallet knows. */
export type ReviewedStep = Instruction | readonly Instruction[];

/** A wallet with one SOL and 5 USDC, and pages that want it to sign. */
export async function startSolanaReviews() {
  const { chain, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: oneSol, dollars: 5_000_000n });
  const address = (await wallet.getAddress()) as Address;
  const program = unusedSolanaAddress() as Address;

  // The blockhash is read anew at each call, from the slot the chain has reached. A legacy
  // transaction has no lookup tables, so an empty map is enough to list its accounts.
  const compile = (instructions: readonly Instruction[]) => {
    const blockhash = chain.blockhashAt(chain.slot);
    const bytes = solanaPageTransaction({
      steps: instructions,
      feePayer: address,
      blockhash,
      version: 'legacy',
    });
    const wire = parseSolanaDappTransaction(bytes, address);
    return { bytes, wire, accountKeys: wire.message.accountKeys(new Map()) };
  };

  const reviewOf = async (...steps: readonly ReviewedStep[]) => {
    const { bytes, wire } = compile(
      steps.map((step) =>
        isCall(step) ? callOf(program, step, { wallet: address, pool: chain.stranger.address }) : step,
      ),
    );
    // Decoded from the page's own transaction, even when the flattened one is run, so the review
    // meets the call and not its parts.
    const decoded = decodeSolanaDappTransaction(wire, new Map(), address);
    // The network runs what the program does as if the page had asked for it.
    const tried = steps.some(isCall) ? compile(steps.flat()) : { bytes, accountKeys: decoded.accountKeys };
    const trial = await wallet.simulateDappTransaction(tried.accountKeys, tried.bytes);
    const seen = steps.some(isCall)
      ? asCalled(trial, { steps, from: tried.accountKeys, to: decoded.accountKeys, wallet: address })
      : trial;
    return { bytes, review: reviewSolanaDappTransaction(decoded, seen, [usdc], address) };
  };
  return { chain, wallet, address, owner: createNoopSigner(address), reviewOf };
}

function isCall(step: ReviewedStep): step is readonly Instruction[] {
  return Array.isArray(step);
}

/** The pool's signature is the program's own. */
function callOf(
  programAddress: Address,
  calls: readonly Instruction[],
  { pool, wallet }: { readonly pool: Address; readonly wallet: Address },
): Instruction {
  // The wallet pays the fee, so it starts as a writable signer, whatever the inner calls need of
  // it.
  const roles = new Map([[wallet, AccountRole.WRITABLE_SIGNER]]);
  for (const { accounts = [], programAddress: called } of calls) {
    for (const { address, role } of [...accounts, { address: called, role: AccountRole.READONLY }]) {
      // Roles are bits, 1 for writable and 2 for signer, so "or" keeps the strongest: writable (1)
      // in one call and signer (2) in another give 3.
      const both = (roles.get(address) ?? AccountRole.READONLY) | role;
      const writable = isWritableRole(both) ? AccountRole.WRITABLE : AccountRole.READONLY;
      // The pool keeps its writable bit but loses the signer bit: 3 becomes 1, and 2 becomes 0.
      roles.set(address, isSignerRole(both) && address !== pool ? both : writable);
    }
  }
  return { programAddress, accounts: [...roles].map(([address, role]) => ({ address, role })) };
}

interface CalledScope {
  readonly steps: readonly ReviewedStep[];
  /** The accounts as they were tried, and as the page's transaction has them. */
  readonly from: readonly string[];
  readonly to: readonly string[];
  readonly wallet: string;
}

/** What a node would tell of the page's transaction. */
function asCalled(
  { blockhashValid, simulation }: SolanaDappTrial,
  { from, steps, to, wallet }: CalledScope,
): SolanaDappTrial {
  const { innerInstructions, postBalances, postTokenBalances, preBalances, preTokenBalances } = simulation;
  // Goes by address, as the two transactions order their accounts differently. With `from` [a, b,
  // c], balances [9, 1, 4] and `to` [a, c, d], the result is [9, 4, 0].
  const balancesOf = (balances: readonly bigint[]) => to.map((key) => balances[from.indexOf(key)] ?? 0n);
  // Moves each `accountIndex` from `from` to `to` by way of the address; an account that `to`
  // lacks gets -1.
  const tokensOf = (balances: readonly unknown[]) =>
    balances.map((balance) => ({
      ...(isJsonObject(balance) ? balance : {}),
      accountIndex: to.indexOf(from[Number(jsonMember(balance, 'accountIndex'))] ?? ''),
    }));
  const calledBy = (place: number): readonly unknown[] => {
    const found = innerInstructions.find((call) => jsonMember(call, 'index') === place);
    const instructions = jsonMember(found, 'instructions');
    return Array.isArray(instructions) ? instructions : [];
  };
  // Counts instructions of the flattened transaction, while `index` counts steps. For [A, [B, C]]
  // the places are 0, 1 and 2: step 0 gets what A called, and step 1 gets B, what B called, C and
  // what C called.
  let place = 0;
  const calls = steps.map((step, index) => {
    const instructions = [step].flat().flatMap(({ accounts = [], data, programAddress }: Instruction) => {
      const own = {
        programId: programAddress,
        accounts: accounts.map(({ address }) => address),
        data: base58.encode(Uint8Array.from(data ?? [])),
      };
      const inner = calledBy(place);
      place += 1;
      // A single instruction is already at the top level of the page's transaction, so only its
      // inner calls are listed.
      return isCall(step) ? [own, ...inner] : inner;
    });
    return { index, instructions };
  });
  // The pool's signature cost a fee.
  const pays = (simulation.fee ?? 0n) > 5_000n ? (simulation.fee ?? 0n) - 5_000n : 0n;
  // Reports the fee of one signature and gives the wallet back what it paid beyond that. With a
  // fee of 10,000, `pays` is 5,000 and is added to the balance afterwards, so fee and balances
  // still agree.
  return {
    blockhashValid,
    simulation: {
      ...simulation,
      fee: 5_000n,
      preBalances: balancesOf(preBalances),
      postBalances: balancesOf(postBalances).map((lamports, at) =>
        to[at] === wallet ? lamports + pays : lamports,
      ),
      preTokenBalances: tokensOf(preTokenBalances),
      postTokenBalances: tokensOf(postTokenBalances),
      innerInstructions: calls,
      loadedWritable: null,
      loadedReadonly: null,
    },
  };
}
