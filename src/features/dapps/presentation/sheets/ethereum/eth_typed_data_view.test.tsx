// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { isAllIn, tokenOrdersIn } from '../../../ethereum/token_orders_in';
import { EthTypedDataView } from './eth_typed_data_view';

afterEach(cleanup);

const account = '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed';
const contract = '0xfB6916095ca1df60bB79Ce92cE3Ea74c37c5d359';
const { usdtOnEthereum: usdt } = VerifiedAssets;
const token = usdt.contract ?? '';
const spender = ['spender', contract] as const;
const everything = `${2n ** 160n - 1n}`;

function show(
  primaryType: string,
  verifyingContract: string | null,
  fields: readonly (readonly [path: string, value: string])[],
  holdings: ReadonlyMap<string, bigint> = new Map(),
) {
  const summary = { name: '', primaryType, verifyingContract, fields };
  const orders = tokenOrdersIn(summary, [usdt], account);
  const subject = {
    kind: 'typedData',
    data: { prettyJson: '{}' },
    summary,
    orders,
    isUnseen: !isAllIn(orders, summary),
  } as const;
  const requester = { tabId: '', host: 'shop.example', address: account, holdings };
  return render(<EthTypedDataView requester={requester} subject={subject} onAnswer={() => {}} />).container;
}

test('what somebody has stands above what a page names first', () => {
  const tokens = Array.from({ length: 30 }, (_, place) => `0x${`${place + 10}`.repeat(20)}`);
  const fields = tokens.flatMap((token, place) => [
    [`permitted[${place}].token`, token] as const,
    [`permitted[${place}].amount`, '7'] as const,
  ]);
  const holdings = new Map([[`ethereum:${tokens.at(-1)}`, 7n]]);
  const container = show('PermitBatchTransferFrom', account, [...fields, spender], holdings);
  expect(container.querySelector('dd')?.textContent).toContain('0x39393939');
});

test('what leaves beside the tokens that the sheet names is said above them', () => {
  const call = [
    ['to', token],
    ['data', `0xa9059cbb${contract.slice(2).padStart(64, '0')}${'1'.padStart(64, '0')}`],
  ] as const;
  const firstOf = (value: string) =>
    show('SafeTx', contract, [...call, ['value', value]]).querySelector('[data-kind], dl');
  expect(firstOf('0')?.textContent).toContain('0.000001 USDT');
  expect(firstOf('5000000000000000000')?.textContent).toContain("can't tell");
});

const item = (path: string, kind: string, ...amounts: readonly string[]) => [
  [`${path}.itemType`, kind] as const,
  ...['startAmount', 'endAmount'].map((name, place) => [`${path}.${name}`, amounts[place] ?? ''] as const),
];

test.each([
  [
    'the lower end of a price that moves',
    [
      ['consideration[0].recipient', account.toLowerCase()],
      ...item('consideration[0]', '0', '1', '0x16345785d8a0000'),
    ],
    '0.000000000000000001 ETH',
  ],
  [
    'nothing',
    [['consideration[0].recipient', contract], ...item('consideration[0]', '0', '9', '9')],
    '0 ETH',
  ],
  [
    'another token',
    [['consideration[0].recipient', account], ...item('consideration[0]', '1', '9', '9')],
    undefined,
  ],
  ['one of several offers', [['tree[1].offerer', account]], undefined],
] as const)(
  'who sells one or several collectibles reads what they receive at least: %s',
  (_, paid, price) => {
    const summary = {
      name: 'Market',
      primaryType: 'OrderComponents',
      verifyingContract: contract,
      fields: [['offerer', account] as const, ...paid],
    };
    const order = {
      kind: 'tokenApprove',
      contract: token,
      assetId: token,
      spender: contract,
      amount: 1n,
      unlimited: false,
      token: null,
    } as const;
    const requester = { tabId: '', host: 'shop.example', address: account };
    for (const number of [77n, null]) {
      const orders = [{ ...order, number }];
      const subject = { kind: 'typedData', data: { prettyJson: '{}' }, summary, orders } as const;
      const { container } = render(
        <EthTypedDataView requester={requester} subject={subject} onAnswer={() => {}} />,
      );
      expect(container.querySelector('[data-key="eth_sign_price"] dd')?.textContent).toBe(price);
    }
  },
);

test('what a page calls its fields is no word of the wallet', () => {
  const container = show('Refund', contract, [
    ['You receive', '500 USDC'],
    ['note', 'x'.repeat(50)],
  ]);
  const names = [...container.querySelectorAll('[data-key="eth_sign_fields"] dt code')];
  expect(names.map(({ textContent }) => textContent)).toEqual(['You receive', 'note']);
});

test.each([
  ['Execute', account.toLowerCase(), '', true],
  ['Execute', contract, 'sender', false],
  ['Execute', null, '', false],
  ['PackedUserOperation', contract, 'sender', true],
  ['PackedUserOperation', contract, 'callData', false],
  ['Delegation', contract, 'delegator', true],
  ['Delegation', contract, 'delegate', false],
])(
  'warns of orders to the own account: %s for %s with it as "%s": %s',
  (primaryType, verifyingContract, field, isWarned) => {
    const container = show(primaryType, verifyingContract, [[field, account.toLowerCase()]]);
    expect(container.querySelector('[data-kind="danger"]') !== null).toBe(isWarned);
  },
);

const pretendedSale = (offer: string) =>
  [
    ['mandate.offerer', account],
    [`${offer}.token`, contract],
    [`${offer}.amount`, '1'],
  ] as const;
const relayedPayment = [
  ['from', account],
  ['to', token],
  ['gas', '100000'],
  ['data', `0xa9059cbb${contract.slice(2).padStart(64, '0')}${'4c4b40'.padStart(64, '0')}`],
] as const;

test.each<readonly [type: string, at: string, fields: Parameters<typeof show>[2], texts: readonly string[]]>([
  ['Permit', token, [spender, ['value', '0x4c4b40']], ['USDT', '0xfB691609…c5d359', '5 USDT']],
  ['Permit', token, [spender, ['allowed', 'true']], ['USDT', '0xfB691609…c5d359', 'Unlimited']],
  [
    'ReceiveWithAuthorization',
    token,
    [
      ['from', account],
      ['to', contract],
      ['value', '5000000'],
    ],
    ['USDT', '0xfB691609…c5d359', '5 USDT'],
  ],
  [
    'PermitBatchWitnessTransferFrom',
    account,
    [
      ['permitted[0].token', contract],
      ['permitted[0].amount', '7'],
      ['permitted[1].token', token.toLowerCase()],
      ['permitted[1].amount', everything],
      spender,
    ],
    ['USDT', '0xfB691609…c5d359', 'Unlimited'],
  ],
  [
    'BulkOrder',
    contract,
    [
      ['tree[0].offerer', account],
      ['tree[0].consideration[0].token', account],
      ['tree[0].consideration[0].startAmount', '1'],
      ['tree[0].offer[0].token', token],
      ['tree[0].offer[0].startAmount', '1'],
      ['tree[0].offer[0].endAmount', '5000000'],
    ],
    ['USDT', '0xfB691609…c5d359', '5 USDT', '—'],
  ],
  [
    'OrderComponents',
    contract,
    [
      ['offerer', account],
      ['offer[0].itemType', '2'],
      ['offer[0].token', account],
      ['offer[0].identifierOrCriteria', '77'],
      ['offer[0].startAmount', '1'],
    ],
    ['Unknown token · 0x5aAeb605…1BeAed', '0xfB691609…c5d359', '77 units', '—'],
  ],
  [
    'Permit',
    account,
    [spender, ['tokenId', '1234567']],
    ['Unknown token · 0x5aAeb605…1BeAed', '0xfB691609…c5d359', '1234567 units', '—'],
  ],
  [
    'PermitForAll',
    account,
    [
      ['operator', contract],
      ['approved', 'true'],
    ],
    ['Unknown token · 0x5aAeb605…1BeAed', '0xfB691609…c5d359', 'Unlimited', '—'],
  ],
  [
    'Order',
    contract,
    [
      ['sellToken', token],
      ['buyToken', account],
      ['sellAmount', '5000000'],
      ['buyAmount', '1'],
    ],
    ['USDT', '0xfB691609…c5d359', '5 USDT', '—'],
  ],
  [
    'Order',
    contract,
    [
      ['makerAsset', token],
      ['takerAsset', account],
      ['makingAmount', everything],
      ['takingAmount', '1'],
    ],
    ['USDT', '0xfB691609…c5d359', 'Unlimited', '—'],
  ],
  [
    'MetaTransaction',
    account,
    [
      ['nonce', '0'],
      ['from', contract],
      ['functionSignature', `0Xa22cb465${contract.slice(2).padStart(64, '0')}${'1'.padStart(64, '0')}`],
    ],
    ['Unknown token · 0x5aAeb605…1BeAed', '0xfB691609…c5d359', 'Unlimited', '—'],
  ],
  [
    'SafeTx',
    account,
    [
      ['to', token],
      [
        'data',
        `0x23b872dd${[account.slice(2), contract.slice(2), '4c4b40'].map((word) => word.padStart(64, '0')).join('')}`,
      ],
    ],
    ['USDT', '0xfB691609…c5d359', '5 USDT', '—'],
  ],
  [
    'Order',
    contract,
    [
      ['srcToken', token],
      ['destToken', account],
      ['srcAmount', '5000000'],
    ],
    ['USDT', '0xfB691609…c5d359', '5 USDT', '—'],
  ],
  // What a page adds to an order of "Permit2" neither hides nor adds anything.
  [
    'PermitWitnessTransferFrom',
    account,
    [
      ['permitted.token', token.replace('0x', '0X')],
      ['permitted.amount', '0X4C4B40'],
      spender,
      ['permitted.amount', '1'],
      ['witness.offerer', account],
      ['witness.outputs[0].token', contract],
      ['witness.outputs[0].amount', '9'],
    ],
    ['USDT', '0xfB691609…c5d359', '5 USDT', '—'],
  ],
  [
    'PermitWitnessTransferFrom',
    account,
    [['permitted.token', token], ['permitted.amount', '5000000'], spender, ...pretendedSale('details')],
    ['USDT', '0xfB691609…c5d359', '5 USDT', '—'],
  ],
  ['Compact', account, [['amount', '5000000'], ...pretendedSale('mandate.offer[0]')], ['—']],
  // Nor what it adds to a call, whatever it calls that.
  ...['ForwardRequest', 'Permit'].map(
    (type) =>
      [
        type,
        account,
        [...relayedPayment, spender, ['value', '0'], ['functionSignature', '0xa9059cbb']],
        ['USDT', '0xfB691609…c5d359', '5 USDT', '—'],
      ] as const,
  ),
  [
    'Mail',
    token,
    [
      ['to', contract],
      ['value', '5'],
    ],
    ['—'],
  ],
])('says first which tokens a signature gives away: %s for %s with %j', (type, at, fields, texts) => {
  const container = show(type, at, fields);
  const values = [...container.querySelectorAll('dd')].map(({ textContent }) => textContent);
  expect(values.slice(0, texts.length)).toEqual(texts);
  const warning = container.querySelector('[data-key^="eth_sign_unlimited_warning"]')?.textContent;
  const named = `could move all of your ${texts[0]?.split(' · ')[0]} `;
  expect(warning?.includes(named) ?? false).toBe(texts.includes('Unlimited'));
  const numbered = container.querySelector('[data-key="eth_sign_collectible"]') !== null;
  expect(numbered).toBe(values.some((value) => value.endsWith(' units')));
});
