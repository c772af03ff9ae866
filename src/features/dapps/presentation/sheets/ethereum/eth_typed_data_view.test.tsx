// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { EthTypedDataView } from './eth_typed_data_view';

afterEach(cleanup);

const account = '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed';

test.each([
  [account.toLowerCase(), true],
  ['0xfB6916095ca1df60bB79Ce92cE3Ea74c37c5d359', false],
  [null, false],
])('warns of an order to the own account: for %s it is %s', (verifyingContract, isWarned) => {
  const { container } = render(
    <EthTypedDataView
      requester={{ tabId: '', host: 'shop.example', address: account }}
      subject={{
        kind: 'typedData',
        data: { prettyJson: '{}' },
        summary: { name: '', primaryType: 'Execute', verifyingContract, fields: [] },
      }}
      onAnswer={() => {}}
    />,
  );
  expect(container.querySelector('[data-kind="danger"]') !== null).toBe(isWarned);
});
