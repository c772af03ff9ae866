// @vitest-environment happy-dom
import { cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { Asset } from '#/core/assets/asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { decodeEthCalldata } from '../../../ethereum/decode_eth_calldata';
import { EthTransactionApproval } from '../../../ethereum/eth_requests';
import vectors from '../../../testing/web_app_ethereum.json';
import { isTokenIntent, type TokenDoubts } from '../../../tokens/token_intent';
import { withOwnNumber } from '../../../tokens/with_doubts';
import { EthTransactionView } from './eth_transaction_view';

afterEach(cleanup);

// Each vector holds a call and the texts it must produce. One without a warning expects undefined,
// which is what the optional chaining below gives when there is no such element.
test.each(vectors.transactions)('shows $what', (vector) => {
  const { allowance = [], data, rows, title, to, value, warning } = vector;
  const amount = BigInt(value);
  const intent = decodeEthCalldata(data, to, [VerifiedAssets.usdtOnEthereum], amount);
  // 21,000 gas at 10^9 wei each makes 2.1 * 10^13 wei, the 0.000021 ETH expected below; the
  // maximum is twice that.
  const staged = { amount, fee: 21_000n * 10n ** 9n, maxFee: 42_000n * 10n ** 9n };
  const request = new EthTransactionApproval(
    { tabId: '', host: vectors.host, address: to },
    { staged, intent, data },
  );
  const { container } = render(<EthTransactionView request={request} onAnswer={() => {}} />);
  expect(container.querySelector('h2')?.textContent).toBe(title);
  const shown = [...container.querySelectorAll('dl > div')].map((row) =>
    [...row.children].map(({ textContent }) => textContent),
  );
  // Allowance rows come first, then those of the vector, then the two fees. The slice cuts off
  // what follows, such as the total of a call that sends ether.
  expect(shown.slice(0, rows.length + allowance.length + 2)).toEqual([
    ...allowance,
    ...rows,
    ['Network fee', '0.000021 ETH'],
    ['Max fee', '0.000042 ETH'],
  ]);
  const part = (key: string) => container.querySelector(`[data-key="${key}"]`);
  expect(part('eth_tx_unlimited_warning')?.textContent).toBe(warning);
  const toggle = part('eth_tx_toggle_data');
  // A call with data '0x' has nothing to unfold, so the toggle must be missing; for other data one
  // click must reveal it unchanged.
  expect(toggle !== null).toBe(data !== '0x');
  if (toggle) {
    fireEvent.click(toggle);
    expect(part('eth_tx_data')?.textContent).toBe(data);
  }
});

// 10^16 wei are 0.01 ETH. With ether the rows move to the payment slot, and the note must stay all
// the same.
test.each([
  ['nothing', 0n],
  ['ether, beside which it may take more', 10n ** 16n],
])('says that nobody can look into a call that sends %s', (_, amount) => {
  const [to, data] = ['0xfB6916095ca1df60bB79Ce92cE3Ea74c37c5d359', '0x2eb2c2d6'];
  const request = new EthTransactionApproval(
    { tabId: '', host: vectors.host, address: to },
    { staged: { amount, fee: 1n, maxFee: 1n }, intent: decodeEthCalldata(data, to, [], amount), data },
  );
  const { container } = render(<EthTransactionView request={request} onAnswer={() => {}} />);
  expect(container.querySelector('[data-key="eth_tx_unseen"]')).not.toBeNull();
});

/**
 * Forty hex digits are an address of 20 bytes; the zeros in front fill it up to the 32 bytes of an
 * ABI word.
 */
const spenderWord = '1'.repeat(40).padStart(64, '0');
/**
 * An approve call with the largest 256-bit amount, which counts as unlimited.
 */
const unlimitedAllowance = `0x095ea7b3${spenderWord}${'f'.repeat(64)}`;
const unreadable = '0xe9ae5c53';

// Where two warnings could speak, just one may. A missing contract silences the token warnings, so
// the unlimited allowance yields only the one about the contract; either danger silences the note
// that nobody can look into the call.
test.each([
  ['that can take everything', unreadable, { callsOwnProgram: true }, 'danger'],
  ['of a contract that is not there', unreadable, { callsNobody: true }, 'danger'],
  ['of a token that is not there', unlimitedAllowance, { callsNobody: true }, 'danger'],
  ['that nobody can look into', unreadable, {}, 'note'],
])('warns once of a call %s', (_, data, callee, kind) => {
  const to = '0xfB6916095ca1df60bB79Ce92cE3Ea74c37c5d359';
  // Holdings go by asset id, here 'ethereum:' and the address in lower case. A Map compares keys
  // exactly, so the mixed-case address would not be found.
  const holdings = new Map([[`ethereum:${to.toLowerCase()}`, 0n]]);
  const request = new EthTransactionApproval(
    { tabId: '', host: vectors.host, address: to, holdings },
    {
      staged: { amount: 0n, fee: 1n, maxFee: 1n },
      intent: decodeEthCalldata(data, to, [], 0n),
      data,
      ...callee,
    },
  );
  const { container } = render(<EthTransactionView request={request} onAnswer={() => {}} />);
  const warnings = [...container.querySelectorAll('[data-kind]')];
  expect(warnings.map((warning) => warning.getAttribute('data-kind'))).toEqual([kind]);
});

// One wei goes along with a transferFrom of 7 units out of the user's own account. The sheet must
// still name the payee and the units instead of treating the call as a payment of ether.
test('a little ether along with it hides no payment of tokens', () => {
  const [account, payee] = [
    '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed',
    'fb6916095ca1df60bb79ce92ce3ea74c37c5d359',
  ];
  const to = '0x6982508145454Ce325dDbE47a25d4ec3d2311933';
  const words = [account.slice(2).toLowerCase(), payee, '7'].map((digits) => digits.padStart(64, '0'));
  const data = `0x23b872dd${words.join('')}`;
  const request = new EthTransactionApproval(
    { tabId: '', host: vectors.host, address: account },
    {
      staged: { amount: 1n, fee: 1n, maxFee: 1n },
      intent: decodeEthCalldata(data, to, [], 1n, account),
      data,
    },
  );
  const { container } = render(<EthTransactionView request={request} onAnswer={() => {}} />);
  expect(container.querySelector('dl')?.textContent).toContain('0xfB691609…c5d359');
  expect(container.querySelector('[data-key="eth_tx_tokens"]')?.textContent).toContain('7 units');
});

test('what leaves stands above all that there is to note', () => {
  const to = '0xfB6916095ca1df60bB79Ce92cE3Ea74c37c5d359';
  const amount = 10n ** 18n;
  const request = new EthTransactionApproval(
    { tabId: '', host: vectors.host, address: to },
    {
      staged: { amount, fee: 1n, maxFee: 1n },
      intent: decodeEthCalldata('0x', to, [], amount),
      data: '0x',
      isRepeated: true,
    },
  );
  const { container } = render(<EthTransactionView request={request} onAnswer={() => {}} />);
  // The matches come in document order, whatever the order of the selectors, so the list shows
  // what stands above what. Labels and values run together in textContent, hence 'To' directly
  // before the address.
  const parts = [...container.querySelectorAll('[data-kind], dl')].map(({ textContent }) => textContent);
  expect(parts.slice(0, 2)).toEqual(['To0xfB691609…c5d359Amount1 ETH', expect.stringContaining('already')]);
});

test('of a token that the wallet does not know people read the amount, too', () => {
  const to = '0x6982508145454Ce325dDbE47a25d4ec3d2311933';
  // Without a known token there is no ticker, so the bare number must show: 25 * 10^17 units at 18
  // decimals are 2.5.
  const intent = { kind: 'tokenTransfer', contract: to, assetId: to, to, token: null, decimals: 18 } as const;
  const request = new EthTransactionApproval(
    { tabId: '', host: vectors.host, address: to },
    {
      staged: { amount: 0n, fee: 1n, maxFee: 1n },
      intent: { ...intent, amount: 25n * 10n ** 17n },
      data: '0x',
    },
  );
  const { container } = render(<EthTransactionView request={request} onAnswer={() => {}} />);
  expect(container.querySelector('[data-key="eth_tx_amount"] dd')?.textContent).toBe('2.5');
});

// The answer hangs on the amount and on what is known of the decimals. Where the contract has none
// (null), even 10^18 may be the number of a piece. Where nothing is known (undefined), 7 and 2^255
// may be, but 10^18 may not. At 18 decimals 9,999 units still raise the note and 10^7 don't, so
// the limit lies in between. A token that the wallet knows raises none, unless it has 0 decimals.
test.each<
  readonly [
    what: string,
    amount: bigint,
    token: Asset | null,
    decimals: number | null | undefined,
    isSaid: boolean,
  ]
>([
  ['a collectible', 7n, null, undefined, true],
  ['one with a long number', 10n ** 18n, null, null, true],
  ['one whose contract also keeps a token with decimals', 9_999n, null, 18, true],
  ['a little of a token that the wallet does not know', 10n ** 7n, null, 18, false],
  ['a name', 2n ** 255n, null, undefined, true],
  ['a token that nobody takes for little', 10n ** 18n, null, undefined, false],
  ['a token that the wallet knows', 7n, VerifiedAssets.usdtOnEthereum, undefined, false],
  [
    'a collectible that a page had the wallet add',
    7n,
    new Asset({ ...VerifiedAssets.usdtOnEthereum, decimals: 0 }),
    undefined,
    true,
  ],
])('says that a number may be that of a precious one: %s', (_, amount, token, decimals, isSaid) => {
  const to = '0x6982508145454Ce325dDbE47a25d4ec3d2311933';
  // Paying and approving must agree in each row. The second sheet renders beside the first, and
  // querying its own container keeps them apart.
  for (const intent of [
    { kind: 'tokenTransfer', contract: to, assetId: to, to, amount, token, decimals },
    {
      kind: 'tokenApprove',
      contract: to,
      assetId: to,
      spender: to,
      amount,
      unlimited: false,
      token,
      decimals,
    },
  ] as const) {
    const request = new EthTransactionApproval(
      { tabId: '', host: vectors.host, address: to },
      { staged: { amount: 0n, fee: 1n, maxFee: 1n }, intent, data: '0x23b872dd' },
    );
    const { container } = render(<EthTransactionView request={request} onAnswer={() => {}} />);
    expect(container.querySelector('[data-key="eth_tx_collectible"]') !== null).toBe(isSaid);
  }
});

// Number 2^200 comes in marked as unlimited, as a sum of that size would. After withOwnNumber it
// has to be the number of a single piece, so that both cases end with the same lone note.
test.each([7n, 2n ** 200n])('who lets somebody have collectible %s reads that it is that one', (amount) => {
  const to = '0x6982508145454Ce325dDbE47a25d4ec3d2311933';
  const call = { kind: 'tokenApprove', contract: to, assetId: to, spender: to, token: null } as const;
  const asked = { ...call, amount, unlimited: amount > 7n, decimals: null, isCollection: true };
  const request = new EthTransactionApproval(
    { tabId: '', host: vectors.host, address: to, holdings: new Map([[to, 3n]]) },
    { staged: { amount: 0n, fee: 1n, maxFee: 1n }, intent: withOwnNumber(asked), data: '0x095ea7b3' },
  );
  const { container } = render(<EthTransactionView request={request} onAnswer={() => {}} />);
  const warnings = [...container.querySelectorAll('[data-kind="note"]')].map((one) => one.textContent);
  expect(warnings).toEqual([AccountDappMessages.mayMoveOne(vectors.host)]);
});

test('who calls a contract in a way that nobody can read reads what they have there', () => {
  const usdt = VerifiedAssets.usdtOnEthereum;
  const { contract: to = null, id: assetId } = usdt;
  const [contract, data] = [to ?? '', '0x8fcb4e5b'];
  // Shaped like a transfer, but the view takes only amount, token and decimals from it for the
  // row. 5 units of USDT with 6 decimals are 0.000005.
  const held = { kind: 'tokenTransfer', contract, assetId, to: contract, amount: 5n, token: usdt } as const;
  const request = new EthTransactionApproval(
    { tabId: '', host: vectors.host, address: contract },
    {
      staged: { amount: 0n, fee: 1n, maxFee: 1n },
      intent: decodeEthCalldata(data, contract, [], 0n),
      data,
      held,
    },
  );
  const { container } = render(<EthTransactionView request={request} onAnswer={() => {}} />);
  expect(container.querySelector('[data-key="eth_tx_held"] dd')?.textContent).toBe('0.000005 USDT');
});

// The first call is setApprovalForAll with false, the second approve of piece 7 for the zero
// address. The second must read as '0 units' and not as 7, and the 3 pieces held must bring no
// warning.
test.each([
  ['of all collectibles', `a22cb465${spenderWord}${'0'.repeat(64)}`],
  ['of one, by naming nobody', `095ea7b3${'0'.repeat(64)}${'7'.padStart(64, '0')}`],
])('who takes an allowance back reads no warning: %s', (_, digits) => {
  const to = '0x6982508145454Ce325dDbE47a25d4ec3d2311933';
  const holdings = new Map([[`ethereum:${to.toLowerCase()}`, 3n]]);
  const request = new EthTransactionApproval(
    { tabId: '', host: vectors.host, address: to, holdings },
    {
      staged: { amount: 0n, fee: 1n, maxFee: 1n },
      intent: decodeEthCalldata(`0x${digits}`, to, [], 0n),
      data: `0x${digits}`,
    },
  );
  const { container } = render(<EthTransactionView request={request} onAnswer={() => {}} />);
  expect(container.querySelector('[data-key="eth_tx_allowance"] dd')?.textContent).toBe('0 units');
  expect(container.querySelector('[data-kind]')).toBeNull();
  expect(container.querySelector('[data-key="eth_tx_takes_back"]')).not.toBeNull();
});

const garden = '0x6982508145454Ce325dDbE47a25d4ec3d2311933';
/**
 * Allowances for this contract wait for a later signature, which gives them a warning key of their
 * own, unlimited_warning_later.
 */
const keeper = '0x000000000022D473030F116dDEE9F6B43aC78BA3';
const word = (digits: string) => digits.replace('0x', '').toLowerCase().padStart(64, '0');

interface Surroundings extends TokenDoubts {
  readonly decimals?: number | null;
  readonly held?: bigint;
  readonly to?: string;
  readonly value?: bigint;
}

/** What stands in the sheet for a call, by the keys. The app doesn't know the token. */
function partsOf(
  digits: string,
  { decimals = 18, held = 0n, to = garden, value = 0n, ...doubts }: Surroundings = {},
) {
  // The value also becomes the staged amount below, because the view reads ether from both places.
  const intent = decodeEthCalldata(`0x${digits}`, to, [], value);
  const request = new EthTransactionApproval(
    {
      tabId: '',
      host: vectors.host,
      address: to,
      holdings: new Map([[`ethereum:${to.toLowerCase()}`, held]]),
    },
    {
      staged: { amount: value, fee: 1n, maxFee: 1n },
      intent: isTokenIntent(intent) ? { ...intent, decimals, ...doubts } : intent,
      data: `0x${digits}`,
    },
  );
  const { container } = render(<EthTransactionView request={request} onAnswer={() => {}} />);
  const parts = [...container.querySelectorAll('[data-key^="eth_tx_"]')];
  // A row gives its dd, a warning its whole text. The prefix falls away, so eth_tx_unseen becomes
  // unseen.
  return Object.fromEntries(
    parts.map((part) => [
      part.getAttribute('data-key')?.replace('eth_tx_', ''),
      (part.querySelector('dd') ?? part).textContent,
    ]),
  );
}

const payment = (amount: bigint) => `a9059cbb${word(keeper)}${word(amount.toString(16))}`;
const allowance = (amount: bigint, spender = vectors.transactions[0]?.to ?? '') =>
  `095ea7b3${word(spender)}${word(amount.toString(16))}`;
/**
 * Two whole tokens at the default 18 decimals, and the largest 256-bit number.
 */
const [two, all] = [2n * 10n ** 18n, 2n ** 256n - 1n];

// A payment above the balance raises the note, since a token would refuse it and the contract may
// do something else. The note stays away where a shortage proves little: for USDT, for a balance
// of 1 unit, which is the case where nobody can tell, and for a collectible, whose amount is a
// number and not a sum. Taking an allowance back is plain until ether goes along with it.
test.each([
  ['a payment that a token would refuse', payment(two), { held: two - 1n }, true],
  ['a payment from nothing', payment(two), { held: 0n }, true],
  ['a payment at a contract that is no token', payment(two), { held: two, isOdd: true }, true],
  ['an allowance there', allowance(all), { isOdd: true }, true],
  ['an allowance that is taken back, with ether for its contract', allowance(0n), { value: two }, true],
  ['an allowance that is taken back', allowance(0n), {}, false],
  ['a payment of all there is', payment(two), { held: two }, false],
  [
    'more dollars than there were a moment ago',
    payment(two),
    { held: 5n, to: VerifiedAssets.usdtOnEthereum.contract ?? '' },
    false,
  ],
  ['a payment where nobody can tell what there is', payment(two), { held: 1n }, false],
  ['a collectible with a larger number', payment(two), { held: 3n, decimals: null }, false],
  ['an allowance of what somebody has none of', allowance(all), {}, false],
])('says when a call can do more than its rows tell: %s', (_, digits, state, isSaid) => {
  expect('unseen' in partsOf(digits, state)).toBe(isSaid);
});

test('who pays with a token that the app does not know reads that it is all they have', () => {
  expect(partsOf(payment(two), { held: two })).toMatchObject({ amount: '2', amount_held: '2' });
  expect(partsOf(payment(two), { held: 0n })).not.toHaveProperty('amount_held');
});

test('an allowance that waits for a signature takes nothing yet, and one for a person is most often theft', () => {
  // In order: everything for the contract that waits for signatures, everything for another
  // spender, 2 of 6 tokens, and the same for a person. The third is quiet, so the key of the
  // fourth comes from isForPerson alone.
  const warnings = [
    partsOf(allowance(all, keeper)),
    partsOf(allowance(all)),
    partsOf(allowance(two), { held: 3n * two }),
    partsOf(allowance(two), { held: 3n * two, isForPerson: true }),
  ].map((parts) => Object.keys(parts).filter((key) => /warning|spender/.test(key)));
  expect(warnings).toEqual([['unlimited_warning_later'], ['unlimited_warning'], [], ['personal_spender']]);
});

// Wrapping takes its amount from the ether sent, unwrapping from its argument, so the first row
// has a value and the second a word of data.
test.each([
  ['ether', 'd0e30db0', two, ['2 ETH', '2 WETH']],
  ['it back', `2e1a7d4d${word(two.toString(16))}`, 0n, ['2 WETH', '2 ETH']],
])('who wraps %s reads what comes for it, and no warning', (_, digits, value, [amount, receive]) => {
  const to = '0xC02aaA39b223FE8D0A0e5C4F27eAD9083C756Cc2';
  const parts = partsOf(digits, { to, value });
  expect(parts).toMatchObject({ amount, receive });
  expect(parts).not.toHaveProperty('unseen');
  // The same data at an unknown address must not pass for wrapping: the contract decides, not the
  // selector alone.
  expect(partsOf(digits, { value })).toHaveProperty('unseen');
});

// At 6 decimals 5,000,000 units are 5 USDT. The unlimited flag is false throughout, so the warning
// has to come from comparing amount and holdings: 4,500,000 leaves a part, while 4,999,999 counts
// as everything.
test.each([
  ['a part', 5_000_000n, 4_500_000n, false],
  ['all but one unit', 5_000_000n, 4_999_999n, true],
  ['far more than there is', 5_000_000n, 2n ** 96n - 2n, true],
  ['some, where nothing was when the wallet looked', 0n, 5_000_000n, true],
])(
  'warns of an allowance that covers everything, whether or not the wallet knows the token: %s',
  (_, owned, amount, isWarned) => {
    const { contract, id } = VerifiedAssets.usdtOnEthereum;
    const to = contract ?? '';
    // The second round hides the token and uses another asset id; the holdings follow that id, so
    // both rounds see the same balance.
    for (const token of [VerifiedAssets.usdtOnEthereum, null]) {
      const assetId = token ? id : 'ethereum:another';
      const holdings = new Map([[assetId, owned]]);
      const intent = {
        kind: 'tokenApprove',
        contract: to,
        assetId,
        spender: to,
        amount,
        unlimited: false,
        token,
      } as const;
      const request = new EthTransactionApproval(
        { tabId: '', host: vectors.host, address: to, holdings },
        { staged: { amount: 0n, fee: 1n, maxFee: 1n }, intent, data: '0x095ea7b3' },
      );
      const { container } = render(<EthTransactionView request={request} onAnswer={() => {}} />);
      expect(container.querySelector('[data-key="eth_tx_unlimited_warning"]') !== null).toBe(isWarned);
      // Of one without a name people read that they have it.
      const held = container.querySelector('[data-key="eth_tx_allowance_held"] dd')?.textContent;
      expect(held).toBe(token || owned === 0n ? undefined : '5000000 units');
    }
  },
);
