// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { shortenEthAddress } from '#/core/address/shorten_address';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { wrappedSolMint } from '#/core/wallet/solana/solana_programs';
import { SolanaDappMessages } from '#/l10n/solana_dapp_messages';
import type { SolanaTransactionReview } from '../../../solana/review/solana_transaction_review';
import { SolanaTransactionApproval } from '../../../solana/solana_requests';
import { solanaReviewOf } from '../../../testing/solana_review_of';
import vectors from '../../../testing/web_app_solana.json';
import { SolanaTransactionView } from './solana_transaction_view';

// Several tests render more than once and call `cleanup` themselves between two sheets; this one
// takes care of the last.
afterEach(cleanup);

const { host, wallet } = vectors;
/**
 * Seven of the smallest units with nine decimals, so it reads "0.000000007". With `mint` and
 * `asset` both null it is shown as SOL.
 */
const change = { amount: 7n, decimals: 9, mint: null, asset: null };
/**
 * A review in which nothing happens. Tests spread it and set only what they are about, so each row
 * or note that they find comes from that one field. A `fee` of null adds nothing to the sum of
 * fees.
 */
const nothing: SolanaTransactionReview = {
  sends: [],
  taken: [],
  payees: [],
  receives: [],
  unstaked: 0n,
  accountSetup: 0n,
  roomForOthers: 0,
  approvals: [],
  upgrades: [],
  endings: [],
  memos: [],
  fee: null,
  usesUnknownProgram: false,
  movesStake: false,
  mayBringLess: false,
  isUntried: false,
};

/**
 * Renders one sheet for all the reviews given, in their order, as one request.
 */
function show(...reviews: readonly SolanaTransactionReview[]) {
  const request = new SolanaTransactionApproval({ tabId: '', host, address: wallet }, reviews);
  const { container } = render(<SolanaTransactionView request={request} onAnswer={() => {}} />);
  // Reads the page when it is called, not when `show` returns. Call it before the next `cleanup`,
  // which empties the container.
  const textsOf = (selector: string) =>
    [...container.querySelectorAll(selector)].map(({ textContent }) => textContent);
  // `rows` is read at once, unlike `textsOf`. The wallet and the network are cut off by their
  // place, as the last two rows, so a row that is added below them would shift what each test
  // sees.
  return {
    textsOf,
    /** Without those of the wallet, the network and whom it pays. */
    rows: [...container.querySelectorAll('dl > div:not([data-key^="solana_tx_to_"])')]
      .map((row) => [...row.children].map(({ textContent }) => textContent))
      .slice(0, -2),
  };
}

// Samples without `rows` are left out here.
test.each(vectors.transactions.filter(({ rows }) => rows))('shows $what', (sample) => {
  const { rows, textsOf } = show(solanaReviewOf(sample));
  expect(rows).toEqual(sample.rows);
  // A sample without `warnings` or `note` expects none, so one that shows up unasked fails the
  // test as well.
  expect(textsOf('[data-key^="solana_tx_unlimited_warning"]')).toEqual(sample.warnings ?? []);
  expect(textsOf('[data-key^="solana_tx_no_changes"]')).toEqual(sample.note ? [sample.note] : []);
});

// The amount beside an address is left out in one case only of these three: a single payee gets
// exactly the 7 that leave, and nothing is in `taken`. A second payee, or something taken, brings
// the amounts back.
test('a payment says who gets it, whatever its page shows', () => {
  const payees = [wallet, wrappedSolMint].map((address) => ({ ...change, address }));
  const shownFor = (taken: SolanaTransactionReview['taken'], ...shown: typeof payees) => {
    cleanup();
    return show({ ...nothing, sends: [change], taken, payees: shown }).textsOf(
      '[data-key^="solana_tx_to_"] dd',
    );
  };
  const [one, other] = [wallet, wrappedSolMint].map(shortenEthAddress);
  // The first payee alone, still as a list, because `shownFor` spreads it.
  const first = payees.slice(0, 1);
  expect(shownFor([], ...first)).toEqual([one]);
  const amount = '0.000000007 SOL';
  expect(shownFor([], ...payees)).toEqual([one, amount, other, amount]);
  expect(shownFor([change], ...first)).toEqual([one, amount]);
});

// Two different tokens leave, so each address has to stand with what it gets.
test('nobody seems to get what somebody else gets, or what is destroyed', () => {
  // Without its first character the mint is no longer that of wrapped SOL, which leaves a token
  // that the wallet doesn't know.
  const worthless = { ...change, amount: 9n, mint: wrappedSolMint.slice(1) };
  const rowsOf = (...payees: SolanaTransactionReview['payees']) => {
    cleanup();
    return show({ ...nothing, sends: [change, worthless], payees }).textsOf('[data-key^="solana_tx_to_"] dd');
  };
  const [shop, thief] = [wallet, wrappedSolMint];
  const [toShop, toThief] = [
    { ...worthless, address: shop },
    { ...change, address: thief },
  ];
  // The shop comes first in the input, but second on the sheet: known tokens stand above unknown
  // ones, so a worthless transfer can't push the payment in SOL down.
  expect(rowsOf(toShop, toThief)).toEqual([
    shortenEthAddress(thief),
    '0.000000007 SOL',
    shortenEthAddress(shop),
    expect.stringContaining('Unknown token'),
  ]);
  // Nobody is named for the 9 of the unknown token. The amount stays beside the one payee, who
  // would otherwise seem to get both.
  expect(rowsOf(toThief)).toEqual([shortenEthAddress(thief), '0.000000007 SOL']);
});

// 9 leave and the payee gets 7. With the address alone, people would take the 9 for the payment.
test('a payment that is only a part of what leaves says how large it is', () => {
  const sends = [{ ...change, amount: 9n }];
  const { textsOf } = show({ ...nothing, sends, payees: [{ ...change, address: wallet }] });
  expect(textsOf('[data-key^="solana_tx_to_"] dd')).toEqual([shortenEthAddress(wallet), '0.000000007 SOL']);
});

test('a token that somebody has added does not pass for a known one', () => {
  const { usdcOnSolana: usdc } = VerifiedAssets;
  // Everything but the id, the ticker and the contract is that of real USDC, so the warning can't
  // hang on the ticker or the decimals.
  const added = usdc.copyWith({ id: `solana:${wallet}`, ticker: 'JitoSOL', contract: wallet });
  const receives = [added, usdc].map((asset) => ({ ...change, mint: asset.contract, asset }));
  // Both amounts have nine places, also that of USDC, because the decimals come from the change
  // and not from the asset. The slice drops the fee row.
  expect(show({ ...nothing, receives }).rows.slice(0, 2)).toEqual([
    ['You receive', `0.000000007 JitoSOL · Unverified asset ${shortenEthAddress(wallet)}`],
    ['You receive', '0.000000007 USDC'],
  ]);
});

// The first review pays and the second is untried, so it may bring something: that is enough for
// the note on separate transactions. The selector takes the notes inside sections and the warnings
// outside them, in the order of the page.
test('what nobody could try says so, and changes more than it shows', () => {
  const { textsOf } = show({ ...nothing, sends: [change] }, { ...nothing, isUntried: true });
  expect(textsOf('section p, p[data-kind]')).toEqual([
    SolanaDappMessages.separate,
    SolanaDappMessages.untried,
  ]);
});

// An untried review that also uses an unknown program leaves nothing to go by. Its warning has to
// be the first one, also when another review comes before it.
test('what neither a trial nor its own instructions tell is read first, and nothing says that it was simulated', () => {
  const blind = { ...nothing, isUntried: true, usesUnknownProgram: true };
  const { textsOf } = show(blind);
  expect(textsOf('p')).not.toContain(SolanaDappMessages.simulated);
  const [first, ...others] = textsOf('p[data-kind]');
  expect([first, others]).toEqual([SolanaDappMessages.untriedUnseen, []]);
  cleanup();
  const several = show({ ...nothing, usesUnknownProgram: true }, blind);
  expect(several.textsOf('p[data-kind]')).toEqual([
    SolanaDappMessages.untriedUnseen,
    SolanaDappMessages.unseen,
  ]);
  // One tried review is enough for the note on the simulation; above, where the only review is
  // untried, it has to be missing.
  expect(several.textsOf('p')).toContain(SolanaDappMessages.simulated);
});

test('several transactions have their own lists, and one fee', () => {
  // Only the second review has a fee. The nulls of the others add nothing, and the sum of 5,000
  // lamports is shown once, at the end.
  const { rows, textsOf } = show({ ...nothing, memos: ['Hi'] }, { ...nothing, fee: 5_000n }, nothing);
  // No heading for a total: there are no costs to add up, and neither the fee nor the accounts are
  // high enough to stand there.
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
  // A memo isn't a change, so the first transaction has this note as well as its row for the memo.
  expect(textsOf('[data-key^="solana_tx_no_changes"]')).toHaveLength(3);
});

test('what stands in the last of many transactions is said above them all', () => {
  const small = { ...nothing, sends: [change] };
  const usdc = {
    amount: 5_000_000n,
    decimals: 6,
    mint: VerifiedAssets.usdcOnSolana.contract,
    asset: VerifiedAssets.usdcOnSolana,
  };
  const approval = { ...usdc, delegate: wallet, unlimited: false };
  // The SOL adds up over all three reviews: 7 + 7 + 4,000,000,000 lamports is 4.000000014 SOL. Of
  // the three approvals only the limited one counts in the total; the unlimited ones have no sum
  // and are told in a warning instead.
  const last: SolanaTransactionReview = {
    ...nothing,
    sends: [{ ...change, amount: 4_000_000_000n }, { ...change, mint: wallet }, usdc],
    approvals: [approval, { ...approval, unlimited: true }, { ...approval, unlimited: true }],
    usesUnknownProgram: true,
  };
  const { rows, textsOf } = show(small, small, last);
  // The first four rows are the total, with the unknown token below the known ones. The fifth
  // already belongs to the first transaction.
  expect(rows.slice(0, 5)).toEqual([
    ['You send', '4.000000014 SOL'],
    ['You send', '5 USDC'],
    ['Allowance', '5 USDC'],
    ['You send', expect.stringContaining('Unknown token')],
    ['You send', '0.000000007 SOL'],
  ]);
  // Two unlimited approvals of the same token make one warning, not two.
  expect(textsOf('section p, p[data-kind]')).toEqual([
    expect.stringContaining('could move all of your USDC'),
    SolanaDappMessages.unseen,
  ]);
});

test('no gift and no worthless token stands above what costs something', () => {
  const worthless = { ...change, mint: wallet };
  const usdc = { ...change, mint: VerifiedAssets.usdcOnSolana.contract, asset: VerifiedAssets.usdcOnSolana };
  const allowance = { ...usdc, delegate: wallet, unlimited: false };
  // `worthless` is spread last, so that its null asset and its mint replace those of USDC. The
  // input has the worthless entries first and the smaller allowance before the larger, which is
  // the reverse of what is expected.
  const { rows } = show({
    ...nothing,
    sends: [worthless, change],
    receives: [usdc],
    approvals: [{ ...allowance, ...worthless }, allowance, { ...allowance, amount: 9n }],
  });
  // Allowances are told apart by their amounts, the other rows by their labels. Expected are known
  // costs with the larger allowance first, then unknown ones, then what comes in.
  const labels = rows.map(([label, value]) => (label === 'Allowance' ? value : label));
  expect(labels.filter((label) => !['Token', 'Spender', 'Network fee'].includes(`${label}`))).toEqual([
    'You send',
    '0.000000009 USDC',
    '0.000000007 USDC',
    'You send',
    expect.stringContaining('0.000000007'),
    'You receive',
  ]);
});

// The wallet holds 5. An allowance of 4 leaves something and gives no warning; one of 5 covers it
// all and is treated like an unlimited one, though `unlimited` is false.
test('warns of an allowance that covers all there is of a token that the wallet does not know', () => {
  const approval = { delegate: wallet, unlimited: false, mint: wallet, decimals: 6, asset: null, held: 5n };
  for (const amount of [4n, 5n]) {
    cleanup();
    const { textsOf } = show({ ...nothing, approvals: [{ ...approval, amount }] });
    const warnings = textsOf('[data-key^="solana_tx_unlimited_warning"]');
    expect(warnings).toEqual(amount === 5n ? [expect.stringContaining('all of your Unknown token')] : []);
  }
});

test('what comes with one transaction is no promise when another one pays for it', () => {
  const [pays, brings] = [
    { ...nothing, sends: [change] },
    { ...nothing, receives: [change] },
  ];
  const notesOf = (...reviews: readonly SolanaTransactionReview[]) => {
    cleanup();
    return show(...reviews).textsOf('[data-key="solana_tx_separate"]');
  };
  // One pays and another brings something, so the first can go through without the second.
  expect(notesOf(pays, brings)).toEqual([SolanaDappMessages.separate]);
  expect(notesOf(pays, pays)).toEqual([]);
  const trades = { ...pays, receives: [change] };
  // A trade that pays and brings in the same transaction needs no note, since a review is never
  // held against itself.
  expect(notesOf(trades)).toEqual([]);
  // Account setup alone doesn't count as paying here, and the review that has it brings nothing
  // for the trade.
  expect(notesOf({ ...nothing, accountSetup: 7n }, trades)).toEqual([]);
  // With two trades, each pays while the other brings something.
  expect(notesOf(trades, trades)).toEqual([SolanaDappMessages.separate]);
});

// The row tells which program gets new code, the warning what that means. Both have to be there.
test('new code for a program stands among the rows, and in a warning', () => {
  const { rows, textsOf } = show({ ...nothing, upgrades: [wallet] });
  expect(rows).toContainEqual([SolanaDappMessages.newCodeFor, shortenEthAddress(wallet)]);
  expect(textsOf('[data-kind="danger"]')).toEqual([SolanaDappMessages.upgrade]);
});

// `kind` picks the label of the row as well as the text of the warning.
test('the end of a program stands among the rows, and in a warning', () => {
  const { rows, textsOf } = show({ ...nothing, endings: [{ kind: 'closed', address: wallet }] });
  expect(rows).toContainEqual([SolanaDappMessages.endingOf.closed, shortenEthAddress(wallet)]);
  expect(textsOf('[data-kind="danger"]')).toEqual([SolanaDappMessages.endings.closed]);
});

test('accounts for others cost something only when there are many of them', () => {
  const shownFor = (...counts: readonly number[]) => {
    cleanup();
    const { textsOf } = show(...counts.map((roomForOthers) => ({ ...nothing, roomForOthers })));
    return [
      textsOf('[data-key="solana_tx_room_for_others"]'),
      textsOf('[data-key^="solana_tx_no_changes"]').length,
    ];
  };
  expect(shownFor(2)).toEqual([[], 1]);
  // The accounts are counted over all reviews: 1 + 2 reaches the limit of three, though neither
  // does alone. Then no section says that nothing changes.
  expect(shownFor(1, 2)).toEqual([[expect.stringContaining('Up to 0.0081 SOL')], 0]);
});

test('a fee far above the usual is no small matter', () => {
  const shownFor = (fee: bigint) => {
    cleanup();
    const { textsOf } = show({ ...nothing, fee });
    return [textsOf('[data-emphasis=true] dd'), textsOf('[data-key^="solana_tx_no_changes"]').length];
  };
  // A usual fee has no emphasis and doesn't stop the note that nothing changes; a high one does
  // both.
  expect(shownFor(5_000n)).toEqual([[], 1]);
  expect(shownFor(2_800_005_000n)).toEqual([['2.800005 SOL'], 0]);
  cleanup();
  const gift = { ...nothing, receives: [change], fee: 2_000_000_000n };
  // The high fee stands above what comes in, so a gift can't draw the eye away from it.
  expect(show(gift).rows[0]).toEqual(['Network fee', '2 SOL']);
  cleanup();
  // With two transactions the sum counts, and it stands in the total above both.
  expect(show(gift, gift).rows[0]).toEqual(['Network fee', '4 SOL']);
});

// It has a row of its own label, and it counts as a change.
test('what comes out of a stake was the own before', () => {
  const { rows, textsOf } = show({ ...nothing, unstaked: 7n });
  expect(rows).toContainEqual([SolanaDappMessages.unstaked, '0.000000007 SOL']);
  expect(textsOf('[data-key^="solana_tx_no_changes"]')).toEqual([]);
});

// `asset` is null, as for an unknown token. The name comes from the mint alone.
test('SOL as a token has a name that people know', () => {
  const { rows } = show({ ...nothing, receives: [{ ...change, mint: wrappedSolMint }] });
  expect(rows).toContainEqual(['You receive', '0.000000007 wrapped SOL']);
});

test('people hear what the wallet cannot see, also beside a payment that seems to be all', () => {
  // The cleanup matters here: the lookups in `document` below see the whole page, and must find
  // the latest sheet only.
  const notesOf = (review: Partial<SolanaTransactionReview>) => {
    cleanup();
    return show({ ...nothing, ...review }).textsOf('[data-key^="solana_tx_unseen"]');
  };
  const note = [SolanaDappMessages.unseen];
  expect(notesOf({ usesUnknownProgram: true })).toEqual(note);
  expect(document.querySelector('[data-key="solana_tx_no_changes_0"]')).toBeNull(); // Nobody knows.
  // A visible payment of 0.005 SOL doesn't silence the note.
  expect(notesOf({ usesUnknownProgram: true, sends: [{ ...change, amount: 5_000_000n }] })).toEqual(note);
  expect(notesOf({})).toEqual([]);
  expect(document.querySelector('[data-key="solana_tx_no_changes_0"]')).not.toBeNull();
});

// Only the message for another site gives a warning. A plain memo gives none, nor does a sign-in
// for the very host that asks.
test('a memo by which people sign in at another site is no harmless one', () => {
  const signInFor = (site: string) => `${site} wants you to sign in with your Solana account:\n${wallet}`;
  const { textsOf } = show({ ...nothing, memos: ['Hi', signInFor('bank.example'), signInFor(host)] });
  expect(textsOf('[data-kind="danger"]')).toEqual([
    expect.stringContaining(`is for bank.example, not ${host}`),
  ]);
});
