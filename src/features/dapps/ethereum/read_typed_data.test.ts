import { expect, test } from 'vitest';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { erc20TransferCallData } from '#/core/wallet/accounts/erc20_call_data';
import { EthRpcRequest } from '../frame/eth_rpc_request';
import { readTypedData } from './read_typed_data';

const account = '0x5aaeb6053f3e94c9b9a09f33669435e7ef1beaed';
const stranger = '0xfb6916095ca1df60bb79ce92ce3ea74c37c5d359';
const { usdtOnEthereum: usdt } = VerifiedAssets;
const domain = { chainId: 1, verifyingContract: usdt.contract };
const types: Readonly<Record<string, string>> = { chainId: 'uint256', data: 'bytes', value: 'uint256' };
const membersOf = (values: object) =>
  Object.entries(values).map(([name, value]) => ({
    name,
    type: types[name] ?? (typeof value === 'number' ? 'uint256' : 'address'),
  }));

const permit = { owner: account, spender: stranger, value: 5 };
const shared = { to: usdt.contract, value: 0, data: erc20TransferCallData(5n, stranger), operation: 0 };
const sale = { makerToken: usdt.contract, makerAmount: 5, takerToken: stranger, takerAmount: 5 };

test.each([
  ['an allowance', 'Permit', permit, domain, false],
  ['one for all networks', 'Permit', permit, { verifyingContract: usdt.contract }, true],
  ["a shared account's payment", 'SafeTx', { ...shared, gasPrice: 0 }, domain, false],
  ['one that sends coins, too', 'SafeTx', { ...shared, value: 1 }, domain, true],
  ['one that pays a fee to anybody', 'SafeTx', { ...shared, gasPrice: 1 }, domain, true],
  ['one that leaves all to a program', 'SafeTx', { ...shared, operation: 1 }, domain, true],
  ['leave to act for somebody', 'Authorization', { authorizer: account, authorized: stranger }, domain, true],
  ['an offer of another market', 'Order', { trader: account, collection: stranger, price: 0 }, domain, true],
  ['a sale', 'Order', { ...sale, maker: account, feeAmount: 0 }, domain, false],
  ['one that takes a fee as well', 'Order', { ...sale, feeAmount: 1 }, domain, true],
  ["the other side of somebody's sale", 'OtcOrder', { ...sale, maker: stranger }, domain, true],
])(
  'knows whether a signature gives away what it can not read: %s',
  (_, primaryType, message, site, isUnseen) => {
    const data = {
      types: { EIP712Domain: membersOf(site), [primaryType]: membersOf(message) },
      primaryType,
      domain: site,
      message,
    };
    const payload = JSON.stringify({ method: 'eth_signTypedData_v4', params: [account, data] });
    const request = EthRpcRequest.tryParse(payload);
    expect(request && readTypedData(request, account, [usdt]).subject.isUnseen).toBe(isUnseen);
  },
);
