// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import type { SolanaTransactionReview } from '../../../solana/review/solana_transaction_review';
import { SolanaTransactionApproval } from '../../../solana/solana_requests';
import { solanaReviewOf } from '../../../testing/solana_review_of';
import vectors from '../../../testing/web_app_solana.json';
import { SolanaTransactionView } from './solana_transaction_view';

afterEach(cleanup);

const { host, wallet } = vectors;

function show(...reviews: readonly SolanaTransactionReview[]) {
  const request = new SolanaTransactionApproval({ tabId: '', host, address: wallet }, reviews);
  const { container } = render(<SolanaTransactionView request={request} onAnswer={() => {}} />);
  const textsOf = (selector: string) =>
    [...container.querySelectorAll(selector)].map(({ textContent }) => textContent);
  return {
    textsOf,
    /** Without those of the wallet and the network. */
    rows: [...container.querySelectorAll('dl > div')]
      .map((row) => [...row.children].map(({ textContent }) => textContent))
      .slice(0, -2),
  };
}

test.each(vectors.transactions.filter(({ rows }) => rows))('shows $what', (sample) => {
  const { rows, textsOf } = show(solanaReviewOf(sample));
  expect(rows).toEqual(sample.rows);
  expect(textsOf('[data-key^="solana_tx_unlimited_warning"]')).toEqual(sample.warnings ?? []);
  expect(textsOf('[data-key^="solana_tx_no_changes"]')).toEqual(sample.note ? [sample.note] : []);
});

test('several transactions have their own lists, and one fee', () => {
  const nothing = { sends: [], receives: [], accountSetup: 0n, approvals: [], memos: [], fee: null };
  const { rows, textsOf } = show({ ...nothing, memos: ['Hi'] }, { ...nothing, fee: 5_000n }, nothing);
  expect(textsOf('h2, h3')).toEqual([
    'Confirm 3 transactions',
    'Transaction 1 of 3',
    'Transaction 2 of 3',
    'Transaction 3 of 3',
  ]);
  expect(rows).toEqual([
    ['Memo', 'Hi'],
    ['Network fee', '0.000005 SOL'],
  ]);
  expect(textsOf('[data-key^="solana_tx_no_changes"]')).toHaveLength(3);
});
