import { expect, test } from 'vitest';
import { RpcError } from '../../../../practice/servers/json_rpc';
import { WalletClosedException } from '../../error/exceptions';
import { NativeFeeShortfallException } from '../../error/native_fee_shortfall';
import {
  ArrivedPaymentException,
  BroadcastUncertainException,
  ContractRevertException,
  TransactionException,
} from '../../error/transaction_errors';
import { decodeAbiString, decodeAbiUint } from '../accounts/abi_answers';
import {
  erc20AllowanceCallData,
  erc20ApproveCallData,
  erc20TransferCallData,
} from '../accounts/erc20_call_data';
import { activityOf } from '../testing/token_wallet_parts';
import { notAToken } from '../token_contract_info';
import { EvmRpcException } from './evm_rpc_exception';
import { ether, oneEther, startEthereumWorld, usdt } from './testing/ethereum_world';

const spender = '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed';
const to = usdt.contract ?? '';

test('tells tokens from other addresses', async () => {
  const { node, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({});
  const usdtInfo = { isToken: true, name: 'Tether USD', symbol: 'USDT', decimals: 6 };
  expect(await wallet.describeTokenContract(` ${to} `)).toEqual(usdtInfo);
  expect(await wallet.describeTokenContract(spender)).toEqual(notAToken);
  await expect(wallet.describeTokenContract('0x12')).rejects.toThrow('That is not a valid Ethereum address');
  node.methods.eth_call = () => {
    throw new RpcError(3, 'execution reverted');
  };
  expect(await wallet.describeTokenContract(to)).toEqual({
    isToken: true,
    name: null,
    symbol: null,
    decimals: null,
  });
});

test('a node that is too busy has not said that a token is none', async () => {
  const { node, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({});
  node.faults = { eth_call: { status: 500 } };
  await expect(wallet.describeTokenContract(to)).rejects.toThrow('the Ethereum node answered HTTP 500');
  node.faults = {};
  node.methods.eth_call = () => {
    throw new RpcError(-32005, 'limit exceeded');
  };
  await expect(wallet.describeTokenContract(to)).rejects.toThrow('limit exceeded');
});

test('an approval is sent, followed until it is mined, and can be read', async () => {
  const { chain, mine, node, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const approval = { to, data: erc20ApproveCallData(7n, spender), spendsAsset: ether };
  node.faults = { eth_sendRawTransaction: { losesAnswer: true } };
  const doubt = await wallet.sendContractCall(approval).catch((error) => error);
  node.faults = {};
  const hash = await wallet.sendContractCall(approval);
  expect(doubt.message).toContain(`No answer to the Ethereum send ${hash}`);
  expect((await activityOf(wallet))[0]).toMatchObject({ amount: -0n, assetId: ether.id });
  const receipt = wallet.waitForReceipt(hash);
  await chain.mine();
  expect(await receipt).toEqual({ isSuccess: true });
  await mine(wallet);
  expect((await activityOf(wallet))[0]).toMatchObject({ purpose: 'approval', confirmations: 2 });
  const data = erc20AllowanceCallData(await wallet.getAddress(), spender);
  expect(decodeAbiUint(await wallet.callContract({ to, data }))).toBe(7n);
}, 20_000);

test('after a doubt, only the same call soon afterwards is answered with the first one', async () => {
  const { clock, mine, node, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const inDoubt = async (call: Parameters<typeof wallet.sendContractCall>[0]) => {
    node.faults = { eth_sendRawTransaction: { losesAnswer: true } };
    const { txId } = await wallet.sendContractCall(call).catch((error) => error);
    node.faults = {};
    await mine(wallet);
    return txId;
  };
  const approval = { to, data: erc20ApproveCallData(7n, spender) };
  const earlier = await inDoubt(approval);
  clock.advance(86_400_000); // What was allowed is spent by now.
  await expect(wallet.sendContractCall(approval)).rejects.toEqual(new ArrivedPaymentException(earlier));
  expect(await wallet.sendContractCall(approval)).not.toBe(earlier);
  await mine(wallet);

  const deposit = { to: spender, data: '0x', valueWei: oneEther / 10n };
  const first = await inDoubt(deposit);
  const more = { ...deposit, valueWei: deposit.valueWei + 1n };
  await expect(wallet.sendContractCall(more)).rejects.toEqual(new ArrivedPaymentException(first));
});

test('a web page that asks again after a doubt is stopped once, and told that the first call went out', async () => {
  const { chain, mine, node, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const page = { to: spender, data: '0x', valueWei: oneEther / 10n, spendsAsset: ether, spendsAmount: null };
  node.faults = { eth_sendRawTransaction: { losesAnswer: true } };
  const first = await wallet.stageDappTransaction(page);
  await expect(first.commit()).rejects.toBeInstanceOf(BroadcastUncertainException);
  node.faults = {};
  await mine(wallet);
  await expect(wallet.stageDappTransaction(page)).rejects.toEqual(new ArrivedPaymentException(first.id));
  await (await wallet.stageDappTransaction(page)).commit();
  await mine(wallet);
  expect(BigInt(String(await chain.call('eth_getBalance', spender, 'latest')))).toBe(2n * page.valueWei);
});

test.each([
  ['ether', ether, { to: spender, data: '0x', valueWei: 7_000n }],
  ['a token', usdt, { to, data: erc20TransferCallData(7_000n, spender), valueWei: 0n }],
])(
  'what a web page has paid without an answer, or the user, is the same order to the other one: %s',
  async (_, asset, call) => {
    const { chain, mine, node, walletWith } = await startEthereumWorld();
    const wallet = await walletWith({ wei: oneEther });
    await chain.mint(to, await wallet.getAddress(), 50_000n);
    await chain.mine();
    const byPage = () => wallet.stageDappTransaction({ ...call, spendsAsset: asset, spendsAmount: 7_000n });
    const byUser = () => wallet.createTransaction({ asset, amount: 7_000n, destination: spender });
    for (const [pay, payAgain] of [
      [byPage, byUser],
      [byUser, byPage],
    ] as const) {
      const first = await pay();
      node.faults = { eth_sendRawTransaction: { losesAnswer: true } };
      await expect(first.commit()).rejects.toBeInstanceOf(BroadcastUncertainException);
      node.faults = {};
      await mine(wallet);
      await expect(payAgain()).rejects.toEqual(new ArrivedPaymentException(first.id));
    }
  },
);

test("a contract's refusal comes with its reason", async () => {
  const { walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const call = { to, data: erc20TransferCallData(1n, spender) };
  for (const attempt of [wallet.callContract(call), wallet.sendContractCall(call)]) {
    const refusal = await attempt.catch((error) => error);
    expect(refusal).toBeInstanceOf(ContractRevertException);
    expect(decodeAbiString(refusal.revertData.slice('0x08c379a0'.length))).toBe('balance exceeded');
  }
  await expect(wallet.rpcCall('eth_call', [call, 'latest'])).rejects.toBeInstanceOf(EvmRpcException);
});

test('the gas of a call: estimate, fallback and floor', async () => {
  const { node, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const staged = async (gasLimitFloor: bigint | null) => {
    const order = { to, data: '', valueWei: 0n, spendsAsset: null, spendsAmount: null, gasLimitFloor };
    const { fee, maxFee } = await wallet.stageDappTransaction(order);
    return { fee, maxFee };
  };
  node.methods.eth_estimateGas = () => '0xc350';
  const [plain, floored, lifted] = [await staged(null), await staged(50_000n), await staged(120_000n)];
  expect(floored).toEqual(plain);
  expect(lifted.maxFee).toBe(2n * plain.maxFee);
  expect(plain.fee % 60_000n).toBe(0n);

  node.faults = { eth_estimateGas: { status: 502 } };
  const approve = { to, data: erc20ApproveCallData(7n, spender) };
  await expect(wallet.sendContractCall(approve)).rejects.toThrow(
    'Could not send the contract call: the Ethereum node answered HTTP 502',
  );
  const hash = await wallet.sendContractCall({ ...approve, gasLimitFallback: 90_000n });
  expect(await wallet.rpcCall('eth_getTransactionByHash', [hash])).toMatchObject({ gas: '0x15f90' });
});

test('a call that costs more than there is, or that nobody waits for any more, is not sent', async () => {
  const { node, walletWith } = await startEthereumWorld();
  const poor = await walletWith({});
  const data = erc20ApproveCallData(7n, spender);
  await expect(poor.sendContractCall({ to, data })).rejects.toBeInstanceOf(NativeFeeShortfallException);

  const wallet = await walletWith({ wei: oneEther }, '/support/wallet_2');
  let isOpen = true;
  const page = { to, data, valueWei: 0n, spendsAsset: null, spendsAmount: null, isCurrent: () => isOpen };
  await expect(wallet.stageDappTransaction({ ...page, valueWei: -1n })).rejects.toThrow('cannot be negative');
  const staged = await wallet.stageDappTransaction(page);
  isOpen = false;
  await expect(staged.commit()).rejects.toBeInstanceOf(WalletClosedException);
  await expect(wallet.stageDappTransaction(page)).rejects.toEqual(
    new TransactionException(
      'Could not prepare the transaction: WalletClosedException: The Ethereum signing session is no longer active',
    ),
  );
  expect(node.requests).not.toContain('eth_sendRawTransaction');
});

test('a node that wants fewer requests is left for another one', async () => {
  const { node, otherUrls, startNode, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({});
  node.faults = { eth_call: { status: 429 } };
  const call = { to, data: erc20AllowanceCallData(spender, spender) };
  await expect(wallet.callContract(call)).rejects.toThrow('the Ethereum node is rate-limiting requests');
  const other = await startNode();
  otherUrls.push(other.url);
  expect(decodeAbiUint(await wallet.callContract(call))).toBe(0n);
  expect(other.requests).toContain('eth_call');
}, 20_000);
