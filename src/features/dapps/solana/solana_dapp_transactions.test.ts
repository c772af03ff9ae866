import { base64 } from '@scure/base';
import { expect, test } from 'vitest';
import { Asset } from '#/core/assets/asset';
import { atomicToDecimal } from '#/core/money/atomic_to_decimal';
import { readSolanaDappSimulation } from '#/core/wallet/solana/dapp/solana_dapp_simulation';
import { SolanaDappMessages } from '#/l10n/solana_dapp_messages';
import vectors from '../testing/web_app_solana.json';
import { decodeSolanaDappTransaction, parseSolanaDappTransaction } from './decode_solana_dapp_transaction';
import { reviewSolanaDappTransaction } from './review/review_solana_dapp_transaction';
import type { SolanaTransactionReview } from './review/solana_transaction_review';
import { solanaDappHistoryRow } from './solana_dapp_history_row';
import { SolanaDappRefusal, type SolanaRefusalReason } from './solana_dapp_refusal';
import { solanaRefusalAnswer } from './solana_refusal_answer';

const { reasons, transactions, wallet } = vectors;
const tokens = vectors.tokens.map((token) => new Asset({ name: token.ticker, ...token }));

type Sample = (typeof transactions)[number];

function reviewOf({ blockhashValid = true, simulation, tables = {}, transaction }: Sample) {
  const wire = parseSolanaDappTransaction(base64.decode(transaction), wallet);
  const decoded = decodeSolanaDappTransaction(wire, new Map(Object.entries(tables)), wallet);
  if (!simulation) {
    throw new Error('the node would be asked');
  }
  const accounts = Object.entries(simulation.accounts);
  const answer = { ...simulation, accounts: accounts.map(([, account]) => account) };
  const read = readSolanaDappSimulation(
    answer,
    accounts.map(([address]) => address),
  );
  return reviewSolanaDappTransaction(decoded, { blockhashValid, simulation: read }, tokens, wallet);
}

const short = (address: string) => `${address.slice(0, 10)}…${address.slice(-6)}`;

/** As people read it. */
function rowsOf({ accountSetup, approvals, fee, memos, receives, sends }: SolanaTransactionReview) {
  const sol = (amount: bigint) => `${atomicToDecimal(amount, 9)} SOL`;
  const changes = (label: string, list: SolanaTransactionReview['sends']) =>
    list.map(({ amount, asset, decimals, mint }) => {
      const value = atomicToDecimal(amount, decimals);
      const isKnown = mint === null || asset;
      return [
        label,
        isKnown ? `${value} ${asset?.ticker ?? 'SOL'}` : `${value} · Unknown token ${short(mint)}`,
      ];
    });
  return [
    ...changes('You send', sends),
    ...changes('You receive', receives),
    ...approvals.flatMap(({ amount, asset, decimals, delegate, mint, unlimited }) => [
      ['Token', asset?.ticker ?? `Unknown token · ${short(mint ?? '')}`],
      ['Spender', short(delegate)],
      ['Allowance', unlimited ? 'Unlimited' : `${atomicToDecimal(amount, decimals ?? 0)} ${asset?.ticker}`],
    ]),
    ...memos.map((memo) => ['Memo', memo]),
    ...(accountSetup > 0n ? [['Account setup', sol(accountSetup)]] : []),
    ['Network fee', fee === null ? 'Paid by the site' : sol(fee)],
  ];
}

test.each(transactions.filter(({ rows }) => rows))('shows $what', (sample) => {
  const review = reviewOf(sample);
  expect(rowsOf(review)).toEqual(sample.rows);
  const { amount, assetId, fee, setup } = solanaDappHistoryRow(review);
  expect({ amount: `${amount}`, asset: assetId, fee: `${fee}`, setup: `${setup}` }).toEqual(sample.records);
});

test.each(transactions.filter(({ refuses }) => refuses))('refuses $what', (sample) => {
  const refusal = new SolanaDappRefusal(sample.refuses as SolanaRefusalReason, sample.detail ?? null);
  expect(() => reviewOf(sample)).toThrow(refusal);
});

test.each(reasons)('tells the page and the user of $reason', ({ code, error, notice, reason }) => {
  const refusal = new SolanaDappRefusal(reason as SolanaRefusalReason, 'why');
  expect(solanaRefusalAnswer(refusal)).toEqual({ code, message: error.replace('{detail}', 'why') });
  expect(SolanaDappMessages.refusals[refusal.reason]).toBe(notice);
});
