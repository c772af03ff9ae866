// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { EthTypedDataView } from './eth_typed_data_view';

afterEach(cleanup);

const account = '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed';
const contract = '0xfB6916095ca1df60bB79Ce92cE3Ea74c37c5d359';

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
    const { container } = render(
      <EthTypedDataView
        requester={{ tabId: '', host: 'shop.example', address: account }}
        subject={{
          kind: 'typedData',
          data: { prettyJson: '{}' },
          summary: { name: '', primaryType, verifyingContract, fields: [[field, account.toLowerCase()]] },
        }}
        onAnswer={() => {}}
      />,
    );
    expect(container.querySelector('[data-kind="danger"]') !== null).toBe(isWarned);
  },
);
