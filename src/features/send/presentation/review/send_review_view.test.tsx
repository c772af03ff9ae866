// @vitest-environment happy-dom
import { cleanup, configure, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { sampleContact } from '#/core/contacts/testing/sample_contacts';
import { SendMessages } from '#/l10n/send_messages';
import { sl } from '#/toolkit/locator';
import { initSampleWallet } from '../../testing/init_sample_wallet';
import { sampleSendReview } from '../../testing/sample_send_state';
import { type SendEvent, SendNoteChanged } from '../send_event';
import type { SendState } from '../send_state';
import { SendReviewView } from './send_review_view';

// The views carry `data-key`, so the test id queries look there and not at `data-testid`.
configure({ testIdAttribute: 'data-key' });
const { bitcoin, bitcoinCash, ethereum, monero, solana, tron, zano, zcash } = CoinType;
/**
 * One mock for all tests. It has to be cleared after each, or the exact list of calls expected
 * further down would hold calls from earlier tests.
 */
const add = vi.fn<(event: SendEvent) => void>();

beforeEach(async () => {
  initSampleWallet('Everyday wallet', [sampleContact(bitcoin, { name: 'Bob' })]);
  // Gives promise callbacks that the set-up may have queued a turn before the first render.
  await Promise.resolve();
});
afterEach(() => {
  // Unmounts first, while the locator still holds what the mounted views may ask it for.
  cleanup();
  sl.reset();
  add.mockClear();
});

const show = (state: SendState) => render(<SendReviewView state={state} add={add} />);
/** What the card of terms tells, by label. */
const terms = () =>
  Object.fromEntries(
    [...document.querySelectorAll('dl > div')].map((row) => [
      row.querySelector('dt')?.firstChild?.textContent,
      row.querySelector('dd')?.textContent,
    ]),
  );

// `textContent` joins the parts of a cell without a space, hence '0.01 ZANO≈ $0.31' and Tron's
// ceiling right behind its approximation. The totals add the costs to 1,234.5678: Bitcoin's
// 0.00042 makes 1,234.56822, and Solana's 0.0004 and 0.00203928 make about 1,234.5702.
test.each<[CoinType, Record<string, string>]>([
  [zano, { 'Network fee': '0.01 ZANO≈ $0.31', Total: '1,234.5778 ZANO' }],
  [monero, { 'Network fee': '0.0004 XMR≈ $0.01', Total: '1,234.5682 XMR' }],
  [bitcoin, { 'Network fee': '0.00042 BTC≈ $0.01', Total: '1,234.56822 BTC' }],
  [ethereum, { 'Network fee': '0.0004 ETH≈ $0.01', Total: '1,234.5682 ETH' }],
  [
    zcash,
    {
      'Paid from': 'Shielded + transparent funds',
      'Message (optional)': 'Invoice 42, for the boat',
      'Include transparent funds': '',
      'Network fee': '0.00042 ZEC≈ $0.01',
      Total: '1,234.56822 ZEC',
    },
  ],
  [tron, { 'Network fee': '0.00042 TRX≈ $0.01Up to 27.5 TRX', Total: '1,234.56822 TRX' }],
  [bitcoinCash, { 'Network fee': '0.00042 BCH≈ $0.01', Total: '1,234.56822 BCH' }],
  [
    solana,
    {
      'Recipient gets': '1,222.2221 SOL',
      Memo: 'Order 1234567890 at the corner shop',
      'Network fee': '0.0004 SOL≈ $0.01',
      'Account setup': '0.00203928 SOL≈ $0.06',
      Total: '1,234.5702 SOL',
    },
  ],
])('%s: on what terms the payment goes', (coin, expected) => {
  show(sampleSendReview(coin));
  // Compares the whole card, so a row too many fails like a missing one. The order of the rows
  // isn't checked.
  expect(terms()).toEqual({ Network: coin.displayName, ...expected });
});

// Without any pool the row is left out, and looking it up by its label gives undefined.
test.each([
  [['sapling', 'orchard'], 'Shielded funds'],
  [['transparent'], 'Transparent funds'],
  [[], undefined],
] as const)('paid from %j', (sourcePools, expected) => {
  show(sampleSendReview(zcash).copyWith({ sourcePools }));
  expect(terms()['Paid from']).toBe(expected);
});

// The switch is locked where the stored choice and what is spent differ. In the second case the
// choice is false but transparent funds are spent, so it is on and fixed; in the last the choice
// is true but none are spent, so it is off and fixed.
test.each<[what: string, changes: Partial<SendState>, isOn: boolean, canChange: boolean]>([
  ['a payment that is to stay private', { sourcePools: ['orchard'] }, false, true],
  ['one of more than is shielded', { sourcePools: ['orchard', 'transparent'] }, true, false],
  [
    'all there is',
    { sendsAll: true, includeTransparentFunds: true, sourcePools: ['orchard', 'transparent'] },
    true,
    true,
  ],
  [
    'all there is where all is shielded',
    { sendsAll: true, includeTransparentFunds: true, sourcePools: ['orchard'] },
    false,
    false,
  ],
])('the switch for transparent funds tells what is spent: %s', (_, changes, isOn, canChange) => {
  // The changes come last, so the cases that send everything can set the choice back to true.
  show(sampleSendReview(zcash).copyWith({ includeTransparentFunds: false, ...changes }));
  const toggle = screen.getByRole<HTMLButtonElement>('switch');
  expect([toggle.getAttribute('aria-checked'), toggle.disabled]).toEqual([`${isOn}`, !canChange]);
});

test('a ceiling that the fee has reached is none', () => {
  const review = sampleSendReview(tron);
  // Equal to the fee, not below it: the ceiling must be strictly higher to be told. Tron's row in
  // the table above covers the case where it is.
  show(review.copyWith({ feeCeilingAtomic: review.request?.fee }));
  expect(terms()['Network fee']).not.toContain('Up to');
});

// Bob is the contact that the set-up creates for Bitcoin. Once there is an alias too, it takes his
// place, with an @ in front.
test('who is paid: an alias goes before a contact', () => {
  const review = sampleSendReview(bitcoin);
  const { rerender } = show(review);
  expect(screen.getByTestId('send_review_recipient_name').textContent).toBe('Bob');
  rerender(<SendReviewView state={review.copyWith({ resolvedAliasName: 'bob' })} add={add} />);
  expect(screen.getByTestId('send_review_recipient_name').textContent).toBe('@bob');
});

// Zcash is among them because its message goes into the memo field: there a stored choice to share
// must not change the caption.
test.each<[what: string, CoinType, Partial<SendState>, caption: string]>([
  ['the recipient', zano, { shareNoteOnChain: true }, SendMessages.noteGoesAlong],
  // The switch is one that other chains don't have.
  ['nobody else', bitcoin, { shareNoteOnChain: true }, SendMessages.noteStaysHere],
  ['nobody else', zcash, { shareNoteOnChain: true }, SendMessages.noteStaysHere],
  ['others with the wallet', zano, { sharedNotesEnabled: true }, SendMessages.noteIsShared],
])('the note is read by %s', (_, coin, changes, caption) => {
  show(sampleSendReview(coin).copyWith(changes));
  expect(screen.getByTestId('send_review_note_caption').textContent).toBe(caption);
});

test('what somebody types stays, whatever the state says later', () => {
  const { rerender } = show(sampleSendReview(zano));
  const note = screen.getByTestId<HTMLTextAreaElement>('send_review_note');
  fireEvent.change(note, { target: { value: 'rent' } });
  expect(add.mock.calls).toEqual([[new SendNoteChanged({ note: 'rent' })]]);
  // 'ren' is a state one keystroke behind. A field controlled by the state would lose the last
  // letter here.
  rerender(<SendReviewView state={sampleSendReview(zano).copyWith({ note: 'ren' })} add={add} />);
  expect(note.value).toBe('rent');
});

// Both kinds of being busy lock the screen, but only sending changes the label.
test.each<[Partial<SendState>, label: string]>([
  [{ status: 'submitting' }, 'Sending…'],
  [{ replanning: true }, 'Confirm & send'],
])('%j: nothing can be pressed or typed', (changes, label) => {
  // Zcash, because its review has the switch for transparent funds that the loop below looks up.
  show(sampleSendReview(zcash).copyWith(changes));
  // The way back is gone, not disabled. `queryByTestId` answers null for that, where `getByTestId`
  // would throw.
  expect(screen.queryByTestId('push_header_back')).toBeNull();
  expect(screen.getByTestId('send_confirm').textContent).toBe(label);
  for (const key of ['send_confirm', 'send_review_note', 'send_review_include_transparent']) {
    expect(screen.getByTestId(key)).toHaveProperty('disabled', true);
  }
});
