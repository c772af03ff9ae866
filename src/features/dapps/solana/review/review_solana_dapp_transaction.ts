/*
 * Turns a transaction and its trial run into the lists of what the wallet sends, receives and pays
 * for. The effects of the calls seen in the trial join those of the page's own instructions, and
 * the joint list goes through the checks that can refuse the transaction. A failed trial with
 * `earlier` given then leaves for `reviewUntried`. Otherwise, the balances before and after the
 * trial give the net changes, and the payments found by `paidOut` split these into what goes out
 * and what comes in.
 */
import type { Asset } from '#/core/assets/asset';
import { CoinType } from '#/core/coins/coin_type';
import { jsonMember } from '#/core/utils/json_member';
import type { SolanaDappTrial } from '#/core/wallet/solana/dapp/solana_dapp_reads';
import { solanaErrorText } from '#/core/wallet/solana/solana_error_kind';
import {
  associatedTokenProgram,
  lookupTableProgram,
  tokenPrograms,
} from '#/core/wallet/solana/solana_programs';
import { checkEffects, type SolanaDappTransaction } from '../decode_solana_dapp_transaction';
import type { SolanaEffect } from '../effects/solana_effect';
import { solanaInnerEffectsOf } from '../effects/solana_inner_effects_of';
import { SolanaDappRefusal } from '../solana_dapp_refusal';
import { accountSetupIn } from './account_setup_in';
import { checkAuthorities } from './check_authorities';
import { checkLoaded } from './check_loaded';
import { checkWatched } from './check_watched';
import { estimatedFee } from './estimated_fee';
import { mayBringLess } from './may_bring_less';
import { OwnAccounts } from './own_accounts';
import { paidOut } from './paid_out';
import { payeesIn } from './payees_in';
import { releasedSol } from './released_sol';
import { reviewUntried } from './review_untried';
import { roomForOthers } from './room_for_others';
import type { SolanaAssetChange, SolanaTransactionReview } from './solana_transaction_review';
import { depositIn, type TokenBalance, tokenBalanceOf } from './token_balance';
import { tokenChanges } from './token_changes';
import { toldIn } from './told_in';

/** Have whoever pays put deposits into accounts of anyone. What the loader of programs takes is an effect of its own. */
const depositPrograms: readonly string[] = [...tokenPrograms, associatedTokenProgram, lookupTableProgram];

interface SolanaDappReading extends SolanaDappTrial {
  /** What accounts have after the transactions that are to go first, by address. Null: there are none. */
  readonly earlier?: ReadonlyMap<string, TokenBalance> | null;
}

/** What the transaction does to the wallet. Throws a `SolanaDappRefusal` for what the wallet doesn't sign. */
export function reviewSolanaDappTransaction(
  transaction: SolanaDappTransaction,
  { blockhashValid, earlier = null, simulation }: SolanaDappReading,
  tokens: readonly Asset[],
  wallet: string,
): SolanaTransactionReview {
  const { accountKeys, wire } = transaction;
  const { err, postBalances, preBalances } = simulation;
  const hasFailed = (err ?? null) !== null;
  // An empty map still counts as `earlier`; only null makes a failed trial final here. This comes
  // before the blockhash test, so a transaction that is both failed and expired is reported as
  // failed.
  if (hasFailed && !earlier) {
    throw new SolanaDappRefusal('failed', solanaErrorText(err));
  }
  if (!blockhashValid) {
    throw new SolanaDappRefusal('expired');
  }
  checkLoaded(transaction, simulation);
  const calls = simulation.innerInstructions.map((call) => {
    const index = Number(jsonMember(call, 'index'));
    // An index that fits no instruction falls back to -1 and so to no program, instead of
    // throwing.
    const { programIndex = -1 } = wire.message.instructions[index] ?? {};
    return { index, program: accountKeys[programIndex] ?? '', effects: innerEffects(call) };
  });
  const calledEffects = calls.flatMap((call) => call.effects);
  const effects = [...transaction.effects, ...calledEffects];
  // Once more: programs can close a new token that the page hands over.
  checkEffects(transaction.effects, { wallet, all: effects, place: 'an instruction' });
  for (const call of calls) {
    checkEffects(call.effects, { wallet, all: effects, place: `a call by instruction ${call.index}` });
  }
  // After the refusals: what programs did before it failed, they would do again.
  if (hasFailed && earlier) {
    return reviewUntried(transaction, simulation, { earlier, tokens, wallet });
  }
  // Balances are matched to addresses by position alone, so a list of another length could credit
  // one account with another's lamports. A failed trial has left by now and needs no balances.
  if (preBalances.length !== accountKeys.length || postBalances.length !== accountKeys.length) {
    throw new SolanaDappRefusal('failed', 'no balances');
  }
  // Null means that the address isn't in the transaction, unlike 0n for an account that is empty.
  const balanceIn = (balances: readonly bigint[], address: string) =>
    balances[accountKeys.indexOf(address)] ?? null;
  checkWatched(simulation.accounts, {
    effects,
    balanceBefore: (address) => balanceIn(preBalances, address),
    wallet,
  });

  const before = simulation.preTokenBalances.map(tokenBalanceOf);
  const after = simulation.postTokenBalances.map(tokenBalanceOf);
  const fee = transaction.slot === 0 ? (simulation.fee ?? estimatedFee(transaction)) : null;
  // Built from the balances after the trial, so a token account that the transaction closes is
  // missing here.
  const ownAccounts = new Map(
    after.flatMap((balance) => {
      const { accountIndex, owner } = balance;
      return owner === wallet && accountIndex !== null
        ? [[accountKeys[accountIndex] ?? '', depositIn(balance, postBalances)]]
        : [];
    }),
  );
  checkAuthorities(effects, ownAccounts, wallet);
  const own = new OwnAccounts(transaction, { before, after, allEffects: effects, wallet });
  const ownSetup = effects.filter(
    (effect) => effect.kind !== 'createAccount' || !own.isInOtherHands(effect.newAccount),
  );
  const accountSetup = accountSetupIn(ownSetup, { ownAccounts, wallet });
  // Fee and account setup have fields of their own, so they are added back to keep them out of the
  // sends. From 1,000,000,000 to 897,955,720 lamports, with a fee of 5,000 and a setup of
  // 2,039,280, `sol` is -100,000,000.
  const sol =
    (balanceIn(postBalances, wallet) ?? 0n) -
    (balanceIn(preBalances, wallet) ?? 0n) +
    (fee ?? 0n) +
    accountSetup;
  const released = releasedSol(effects, { accountKeys, before, after, preBalances, postBalances, wallet });
  // Picked by the program of the outer instruction, not by the programs that it calls in turn.
  const passedOn = calls.flatMap((call) => (depositPrograms.includes(call.program) ? call.effects : []));
  const paid = paidOut(transaction, { before, after, own, passedOn, wallet });
  const paidIn = (mint: string | null) =>
    paid.reduce((sum, payment) => (payment.mint === mint ? sum + payment.amount : sum), 0n);
  // A net change hides money that goes both ways. With `sol` at -30, 100 paid out and 20 released,
  // 70 must have come in, so the rows below show 100 sent and 70 received. It never drops below
  // zero.
  const solIn = [sol + paidIn(null), released].reduce((most, amount) => (amount > most ? amount : most), 0n);
  const unstaked = effects.reduce(
    (sum, effect) =>
      effect.kind === 'stakeWithdraw' && effect.destination === wallet && effect.signers.includes(wallet)
        ? sum + effect.lamports
        : sum,
    0n,
  );
  const { decimals } = CoinType.solana;
  // SOL goes first, and the filters below keep that order. Rows of zero end up in neither list.
  const changes: readonly SolanaAssetChange[] = [
    ...[sol - solIn, solIn - unstaked].map((amount) => ({ amount, decimals, mint: null, asset: null })),
    ...tokenChanges({ before, after, paid }, wallet, tokens),
  ];
  // Amounts turn positive here, which the test for `taken` relies on. Of 100 sent, 90 paid by the
  // page leaves exactly a tenth and isn't taken; 89 paid leaves 11, and it is.
  const sends = changes
    .filter(({ amount }) => amount < 0n)
    .map((change) => ({ ...change, amount: -change.amount }));
  // Some tokens and programs take a little beside a payment.
  const taken = sends.filter(({ amount, mint }) => 10n * (amount - paidIn(mint)) > amount);
  const receives = changes.filter(({ amount }) => amount > 0n);
  const told = toldIn(transaction, { balances: [...after, ...before], effects, own, tokens, wallet });
  const isUnknown = told.usesUnknownProgram;
  return {
    ...told,
    sends,
    taken,
    payees: isUnknown && taken.length > 0 ? [] : payeesIn(paid, tokens),
    receives,
    unstaked,
    fee,
    accountSetup,
    roomForOthers: roomForOthers(transaction, { after, calledEffects, postBalances, wallet }),
    mayBringLess:
      receives.length > 0 && !isUnknown && mayBringLess(transaction, { after, before, preBalances, wallet }),
    isUntried: false,
  };
}

/** Of the calls that one instruction makes, as the node saw them. */
function innerEffects(call: unknown): readonly SolanaEffect[] {
  // The node's answer has no type, so both fields are tested before use. An entry of another shape
  // yields no effects.
  const [index, instructions] = [jsonMember(call, 'index'), jsonMember(call, 'instructions')];
  return Number.isInteger(index) && Array.isArray(instructions)
    ? instructions.flatMap(solanaInnerEffectsOf)
    : [];
}
