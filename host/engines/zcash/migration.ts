/*
 * Moves a wallet's notes from Orchard (pool 2) to Ironwood (pool 3), with one transaction per
 * step. No state is kept here: both exported functions work out from the wallet's view what is
 * left, so the caller just repeats the steps. A step picks a free note, then plans, signs,
 * broadcasts and lists its transaction through Payments. Parts of a split have to be mined before
 * a later step can move them.
 */
import { isDiskFull } from '#/core/error/is_disk_full';
import type { ZcashMigration, ZcashMigrationAnswer } from '#/platform/engines/zcash_calls';
import { EngineRefusal } from '../engine_refusal';
import { sumOf } from './ledger';
import { outputToSelf, type Payments } from './payments';
import { networkFee } from './plan_transaction';
import type { PracticeWallet } from './practice_wallet';
import type { Note } from './wallet_view';

/** 10 ZEC. Larger notes are split first, so that what moves says less of who moves it. */
const largestMove = 1_000_000_000n;
const mostParts = 4;
const smallestMove = 20_000n;

/** Where the wallet is on its way from Orchard to Ironwood. */
export function describeMigration({ view }: PracticeWallet): ZcashMigration {
  const left = view.notes.filter(isOld);
  const moved = view.transactions
    .filter(({ transaction }) => transaction.isPoolMigration)
    .flatMap(({ notes }) => notes.filter(({ pool }) => pool === 3));
  const amountLeft = sumOf(left);
  const amountMoved = sumOf(moved);
  const notesToSplit = left.filter(isTooLarge).length;
  // A wallet that never had old notes is "complete" here too, while stepMigration answers
  // "nothingToDo" for it.
  const phase = notesToSplit > 0 ? 'split' : left.length > 0 ? 'move' : 'complete';
  // With nothing left the progress is set to 1, as 0 / 0 would give NaN for a wallet that has
  // moved nothing. With 30 moved and 10 left it is 0.75.
  return {
    phase,
    notesToSplit,
    notesToMove: left.length - notesToSplit,
    amountLeft,
    progress: left.length === 0 ? 1 : Number(amountMoved) / Number(amountMoved + amountLeft),
    detail: `${left.length} notes are left in Orchard`,
  };
}

/** Splits a large note, or moves one to Ironwood, by a transaction of its own. */
export async function stepMigration(
  wallet: PracticeWallet,
  payments: Payments,
): Promise<ZcashMigrationAnswer> {
  const { notes, transactions } = wallet.view;
  const left = notes.filter(isOld);
  const free = left.filter(({ height, isLocked }) => height > 0 && !isLocked);
  // Large notes go first. If all that are left are locked or wait for a block, there is no next
  // one, and the answer is "nothingToDo".
  const next = free.find(isTooLarge) ?? free[0];
  if (!next) {
    const hasMoved = transactions.some(({ transaction }) => transaction.isPoolMigration);
    return { kind: left.length === 0 && hasMoved ? 'complete' : 'nothingToDo' };
  }
  const plan = await payments.plan(
    (spendable) => {
      // The plan may have waited for its turn, and another one can have locked the note meanwhile.
      if (!spendable.some(({ id }) => id === next.id)) {
        throw new EngineRefusal('Another payment has just taken the next note.');
      }
      return isTooLarge(next) ? splitOf(wallet, next) : moveOf(wallet, next);
    },
    { isPoolMigration: true },
  );
  try {
    const { raw, txid } = await payments.sign(plan.id);
    const answer = await payments.broadcast(plan.expiryHeight, raw);
    // Payments also answers "unsent" when it can't save the wallet. A full disk is therefore told
    // as an error below, not as a missing server.
    if (answer.outcome === 'unsent' && !isDiskFull(answer.reason)) {
      return { kind: 'noServer', reason: answer.reason };
    }
    if (answer.outcome !== 'accepted') {
      return { kind: 'error', message: answer.reason };
    }
    await payments.storePending(txid);
    return { kind: isTooLarge(next) ? 'split' : 'migrate', fee: plan.fee };
  } finally {
    // What may have left keeps its notes.
    await payments.freePlan(plan.id);
  }
}

/**
 * Smaller notes are left out of every count and step, so they don't keep the migration from being
 * complete.
 */
const isOld = ({ amount, pool }: Note) => pool === 2 && amount >= smallestMove;
/**
 * As a split makes at most four parts, a note of 100 ZEC gives parts of about 25. Notes marked as
 * coming from a migration are moved whole, however large.
 */
const isTooLarge = ({ amount, isFromMigration }: Note) => amount > largestMove && !isFromMigration;

function splitOf(wallet: PracticeWallet, note: Note) {
  // Rounds up: 25 ZEC make 3 parts, and exactly 10 ZEC would make 1.
  const wanted = Number((note.amount + largestMove - 1n) / largestMove);
  const count = Math.min(wanted, mostParts);
  const parts = Array.from({ length: count }, () => outputToSelf(wallet, 2));
  const fee = networkFee([note], parts);
  const share = (note.amount - fee) / BigInt(count);
  // What the division drops goes to the first part, because the ledger refuses a transaction whose
  // inputs differ from outputs plus fee. 10 units for 4 parts give a share of 2 and a rest of 2,
  // thus 4, 2, 2 and 2.
  const rest = note.amount - fee - share * BigInt(count);
  const outputs = parts.map((part, index) => ({ ...part, amount: index === 0 ? share + rest : share }));
  return { inputs: [note], outputs, fee };
}

function moveOf(wallet: PracticeWallet, note: Note) {
  const target = outputToSelf(wallet, 3);
  const fee = networkFee([note], [target]);
  return { inputs: [note], outputs: [{ ...target, amount: note.amount - fee }], fee };
}
