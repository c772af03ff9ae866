// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { EthSignApproval } from '../../../ethereum/eth_requests';
import { readPersonalMessage } from '../../../ethereum/read_personal_message';
import { EthRpcRequest } from '../../../frame/eth_rpc_request';
import { EthSignView } from './eth_sign_view';

afterEach(cleanup);

const address = '0x5aaeb6053f3e94c9b9a09f33669435e7ef1beaed';
const requester = { tabId: '', host: 'shop.example', address };

// The length counts in bytes, not characters. The first text has 31 characters, but the é takes
// two bytes in UTF-8, which makes 32, as many as a hash has. The second is one byte short. The
// third has 32 bytes as well, yet consists of hex digits alone and must raise no warning.
test.each([
  ['k#9~Zq;é!w0^Vn:{R=u2Lx@e5?Tg/dB', true],
  ['k#9~Zq;é!w0^Vn:{R=u2Lx@e5?Tg/d', false],
  ['9f86d081884c7d659a2feaa0c55ad015', false],
])('a text as long as a hash can be that of an order: %s: %s', (text, isWarned) => {
  const asked = JSON.stringify({ method: 'personal_sign', params: [text, address] });
  const { subject } = readPersonalMessage(EthRpcRequest.tryParse(asked) as EthRpcRequest, {
    address,
    requester,
  });
  const { container } = render(
    <EthSignView request={new EthSignApproval(requester, subject)} onAnswer={() => {}} />,
  );
  expect(container.textContent?.includes("can't tell what this signature does")).toBe(isWarned);
});
