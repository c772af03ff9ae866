/*
 * Runs sample transactions from a JSON file through solanaReviewOf and checks what comes out: the
 * history row for samples with `records`, the thrown refusal for samples with `refuses`, and
 * single fields of the review in between. Three tests clone a sample and rewrite part of its
 * simulation, so that one instruction or mint differs from the stored one. The last test turns
 * each reason into the page's answer and the user's notice.
 */
import { expect, test } from 'vitest';
import { systemProgram, tokenProgram } from '#/core/wallet/solana/solana_programs';
import { SolanaDappMessages } from '#/l10n/solana_dapp_messages';
import { solanaReviewOf } from '../testing/solana_review_of';
import vectors from '../testing/web_app_solana.json';
import { upgradeableLoaderProgram } from './effects/solana_effects_of';
import { solanaDappHistoryRow } from './solana_dapp_history_row';
import { SolanaDappRefusal, type SolanaRefusalReason } from './solana_dapp_refusal';
import { solanaRefusalAnswer } from './solana_refusal_answer';

const { reasons, transactions, wallet } = vectors;

// What people read of them is tried with their sheet.
test.each(transactions.filter(({ records }) => records))('the activity has $what', (sample) => {
  const { amount, assetId, fee, setup } = solanaDappHistoryRow(solanaReviewOf(sample));
  // Template strings turn the values into text such as the JSON holds, which has no bigint.
  expect({ amount: `${amount}`, asset: assetId, fee: `${fee}`, setup: `${setup}` }).toEqual(sample.records);
});

test.each(transactions.filter(({ refuses }) => refuses))('refuses $what', (sample) => {
  const refusal = new SolanaDappRefusal(sample.refuses as SolanaRefusalReason, sample.detail ?? null);
  expect(() => solanaReviewOf(sample)).toThrow(refusal);
});

test('what a program was seen to do is refused, also when the trial fails after it', () => {
  // The samples are shared by the whole module, so the clone keeps these changes out of other
  // tests.
  const sample = structuredClone(transactions.find(({ what }) => what === 'SOL'));
  const reviewOf = (owner: string) => {
    const instructions = [
      { programId: systemProgram, parsed: { type: 'assign', info: { account: wallet, owner } } },
    ];
    const err = { InstructionError: [0, 'Custom'] };
    // Both calls write into the same clone, and the second replaces what the first has put there.
    Object.assign(sample?.simulation ?? {}, { err, innerInstructions: [{ index: 0, instructions }] });
    return sample && solanaReviewOf(sample, { needsEarlier: true });
  };
  expect(reviewOf(systemProgram)).toMatchObject({ isUntried: true });
  // The error is the same as above, where it only made the review untried. The new owner alone
  // turns it into a refusal.
  expect(() => reviewOf(tokenProgram)).toThrow('takesAccount');
});

test('an allowance is for the token that the account has in the end, whatever it was opened for', () => {
  const sample = structuredClone(transactions.find(({ what }) => what === 'an unlimited one'));
  // Only the balances from before get another mint, so USDC can't have been read from them.
  for (const balance of sample?.simulation?.preTokenBalances ?? []) {
    balance.mint = wallet;
  }
  const approvals = sample && solanaReviewOf(sample).approvals;
  expect(approvals?.map(({ asset }) => asset?.ticker)).toEqual(['USDC']);
});

test('developers read which program of theirs gets other code, and get the deposit for it back', () => {
  const sample = structuredClone(transactions.find(({ what }) => what === 'SOL'));
  const reviewOf = (spillAccount: string) => {
    const info = { programAccount: tokenProgram, bufferAccount: '', spillAccount, authority: wallet };
    const instructions = [{ programId: upgradeableLoaderProgram, parsed: { type: 'upgrade', info } }];
    Object.assign(sample?.simulation ?? {}, { innerInstructions: [{ index: 0, instructions }] });
    return sample && solanaReviewOf(sample);
  };
  expect(reviewOf(wallet)?.upgrades).toEqual([tokenProgram]);
  // The deposit goes to the spill account, which is no longer the wallet here.
  expect(() => reviewOf(tokenProgram)).toThrow('closesToOther');
});

test.each(reasons)('tells the page and the user of $reason', ({ code, error, notice, reason }) => {
  const refusal = new SolanaDappRefusal(reason as SolanaRefusalReason, 'why');
  expect(solanaRefusalAnswer(refusal)).toEqual({ code, message: error.replace('{detail}', 'why') });
  expect(SolanaDappMessages.refusals[refusal.reason]).toBe(notice);
});
