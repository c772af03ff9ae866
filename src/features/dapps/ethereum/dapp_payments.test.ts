/*
 * Sends a page's payments and signature requests through the dapp bridge to a test node, and
 * checks what people are asked, what leaves the wallet and what the page hears back. `startShop`
 * joins a funded wallet, a granted site and an open page, and its `pay` makes the requests. The
 * bridge's world records questions in `asked` and notices in `told`, and the tests compare these
 * in the order of the requests. A test replaces `world.answer` to decide for the person, or the
 * node's `methods`, `faults` and `blocksBehind` to make the chain misbehave. Payments stay pending
 * until a block is mined, so tests mine between requests unless the waiting itself is what they
 * check.
 */
import { expect, test } from 'vitest';
import { Asset } from '#/core/assets/asset';
import { erc20BalanceOfCallData, erc20TransferCallData } from '#/core/wallet/accounts/erc20_call_data';
import { oneEther, startEthereumWorld, usdt } from '#/core/wallet/evm/testing/ethereum_world';
import { activityOf } from '#/core/wallet/testing/token_wallet_parts';
import { RpcError } from '../../../../practice/servers/json_rpc';
import { newEthBridge } from '../testing/eth_bridge';
import { publishedTypes as published, typedDataOf } from '../testing/typed_data_of';
import { EthTransactionApproval } from './eth_requests';

const shop = 'https://shop.example';
const payee = '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed';
const send = 'eth_sendRawTransaction';

/** A page that knows a wallet with one ether and ten dollars, at a real node. */
async function startShop() {
  const chain = await startEthereumWorld();
  const wallet = await chain.walletWith({ wei: oneEther, dollars: 10_000_000n });
  const from = await wallet.getAddress();
  const world = newEthBridge(wallet);
  // The account has to be granted before the page asks for anything, and it is named in lower case
  // here and in the other grants.
  await world.permissions.grant(shop, from.toLowerCase(), ['eth_accounts']);
  const page = await world.pages.open(shop);
  // What a test passes comes last and wins over the defaults, so `value: undefined` takes the 100
  // wei (0x64) away again.
  const pay = (tx: object = {}) =>
    page.request('eth_sendTransaction', [{ from, to: payee, value: '0x64', ...tx }]);
  const received = async () => Number(await chain.chain.call('eth_getBalance', payee, 'latest'));
  // Counts the attempts that reach the node, so a broadcast that it refuses or whose answer gets
  // lost counts too.
  const broadcasts = () => chain.node.requests.filter((method) => method === send).length;
  // The spread passes on the parts of the world, so `chain` in the tests is what is `chain.chain`
  // in here.
  return { ...chain, wallet, from, page, pay, received, broadcasts, world };
}

test('a page is paid what the person has seen, and the activity has it', async () => {
  const { broadcasts, mine, pay, received, wallet, world } = await startShop();
  // The page may propose the gas, 0x7530 or 30,000, which is found again below. Its nonce of 153
  // can't have been used: an account this new would then wait for all the numbers before it, and
  // the payment is mined a few lines on.
  const { result: hash } = await pay({ gas: '0x7530', nonce: '0x99', gasPrice: '0x1' });
  const [request] = world.asked;
  // Narrows the type of the request, and fails with clear words if nothing was asked.
  if (!(request instanceof EthTransactionApproval)) {
    throw new Error('Nobody was asked');
  }
  const { staged } = request.transaction;
  expect(request.transaction).toMatchObject({
    intent: { kind: 'nativeTransfer', to: payee, value: 100n },
    data: '0x',
  });
  // The hash that the page gets is the id of the transaction that was staged for the question, so
  // what left is what the person saw.
  expect(staged).toMatchObject({ id: hash, amount: 100n, gasLimit: 0x7530n });
  expect(world.sounds).toBe(1);
  await mine(wallet);
  expect(await received()).toBe(100);
  // The newest entry comes first. The two empty objects match whatever was there before, but still
  // fix the length of the list at three.
  expect(await activityOf(wallet)).toMatchObject([{ amount: -100n, confirmations: 1 }, {}, {}]);

  // A transfer with one byte too many. The contract ignores it, so the question still has to name
  // the payee and the 5 units and not fall back to an unknown call.
  const transfer = `${erc20TransferCallData(5n, payee)}00`;
  expect(await pay({ to: usdt.contract, value: undefined, data: transfer })).toMatchObject({
    result: expect.stringMatching(/^0x/),
  });
  expect(world.asked[1]).toMatchObject({
    transaction: { intent: { to: payee, amount: 5n, token: usdt } },
  });
  expect(broadcasts()).toBe(2);
  expect(world.told).toEqual([]);
});

/**
 * Two words of call data, each filled up to 64 hex digits: the payee, then the number 7. They
 * serve as spender and amount of an allowance, and further below as receiver and number of a
 * collectible.
 */
const allowanceWords = `${payee.slice(2).toLowerCase().padStart(64, '0')}${'7'.padStart(64, '0')}`;

test('who lets a page spend tokens reads it beside what they have, also of those that the wallet does not know', async () => {
  const { chain, from, mine, pay, wallet, world } = await startShop();
  const garden = `0x${'71'.repeat(20)}`;
  await chain.addToken(garden, { name: 'Garden Coin', symbol: 'GARDEN', decimals: 18 });
  await chain.mint(garden, from, 500n);
  await chain.mine();
  for (const to of [usdt.contract, garden]) {
    await pay({ to, value: '0x0', data: `0x095ea7b3${allowanceWords}` });
    await mine(wallet);
  }
  const holdings = world.asked.map(({ requester }) => requester.holdings);
  // Holdings are found by asset id. A token that the wallet doesn't list goes by `ethereum:` and
  // its address.
  expect(holdings[0]?.get(usdt.id)).toBe(10_000_000n);
  expect(holdings[1]?.get(`ethereum:${garden}`)).toBe(500n);
  // No asset is known for this token, so `token` is null, yet the 18 decimals are there because
  // the contract was asked.
  expect(world.asked[1]).toMatchObject({ transaction: { intent: { token: null, decimals: 18 } } });
});

test('people read amounts by the decimals of the contract, whatever a restored backup says', async () => {
  const { chain, from, page, pay, world } = await startShop();
  const garden = `0x${'71'.repeat(20)}`;
  const names = { name: 'Garden Coin', symbol: 'GARDEN' };
  await chain.addToken(garden, { ...names, decimals: 6 });
  await chain.mint(garden, from, 500n);
  await chain.mine();
  // The list of the wallet claims 18 decimals where the contract has 6. By the contract, 500 units
  // are 0.0005 GARDEN; by the list they would read as a number a million million times smaller.
  world.tokens.push(new Asset({ ...names, id: `ethereum:${garden}`, ticker: 'GARDEN', decimals: 18 }));
  await pay(tokens(500n, garden));
  const message = { owner: from, spender: payee, value: 500 };
  const permit = typedDataOf(published.permit, message, { verifyingContract: garden });
  await page.request('eth_signTypedData_v4', [from, permit]);
  const token = { ticker: 'GARDEN', decimals: 6 };
  // The payment and the signed permit are read in different ways, so both have to arrive at the 6
  // decimals.
  expect(world.asked).toMatchObject([
    { transaction: { intent: { token } } },
    { subject: { orders: [{ token }] } },
  ]);
});

test('a page whose node has a new block before that of the wallet goes on with its next transaction', async () => {
  const { chain, node, pay } = await startShop();
  await pay();
  // The first payment isn't in a block yet, so this one is refused once the wallet has waited long
  // enough.
  expect(await pay({ value: '0x6500' })).toMatchObject({ error: { code: -32000 } });
  // The block is mined, but the wallet's node doesn't show it for 700 ms. With the pauses of 500
  // ms in `afterLastOne`, tries at about 0 and 500 ms still fail, and one soon after 1,000 ms goes
  // through, well within the 3,000 ms.
  node.blocksBehind = 1;
  await chain.mine();
  setTimeout(() => {
    node.blocksBehind = 0;
  }, 700);
  expect(await pay({ value: '0x6500' })).toMatchObject({ result: expect.stringMatching(/^0x/) });
});

test('who has paid by hand, or before the app began, reads that a page wants it again', async () => {
  const { from, mine, pay, wallet } = await startShop();
  await pay();
  await mine(wallet);
  // Paid from the wallet itself, so no page has ever asked for it.
  await (await wallet.createTransaction({ asset: usdt, amount: 7n, destination: payee })).commit();
  await mine(wallet);
  // A second bridge for the same wallet remembers nothing of the first one, as after a restart.
  // What it knows of earlier payments has to come from the wallet's own activity.
  const world = newEthBridge(wallet);
  await world.permissions.grant(shop, from.toLowerCase(), ['eth_accounts']);
  const page = await world.pages.open(shop);
  // With a no to everything, none of the orders below becomes an earlier payment for the next.
  world.answer = async () => false;
  for (const order of [{ to: payee, value: '0x64' }, { to: payee, value: '0x65' }, tokens(7n)]) {
    await page.request('eth_sendTransaction', [{ from, ...order }]);
  }
  // Here 100 wei and 7 units are found again, but 101 wei are not the 100 of before. Within one
  // bridge the measure is wider: there, 104 wei after 100 count as a repeat.
  const repeated = [true, false, true].map((isRepeated) => ({ transaction: { isRepeated } }));
  expect(world.asked).toMatchObject(repeated);
});

test('who tries again what has failed on the chain reads nothing of the first time', async () => {
  const { chain, pay, world } = await startShop();
  const to = `0x${'70'.repeat(20)}`;
  const call = { to, data: '0x12345678' };
  for (const code of ['0x60006000fd', '0x00', '0x00']) {
    // While the page asks, the contract accepts the call, so the payment passes the checks that
    // come before the question.
    await chain.call('anvil_setCode', to, '0x00');
    await pay(call);
    // The code changes before the block is mined, so the block decides what becomes of the call.
    // The first one fails there, and the other two go through.
    await chain.call('anvil_setCode', to, code);
    await chain.mine();
  }
  // The second call isn't a repeat, as the first one failed. The third is, because the second
  // succeeded.
  const repeated = [false, false, true].map((isRepeated) => ({ transaction: { isRepeated } }));
  expect(world.asked).toMatchObject(repeated);
});

/** They give something for each call. */
const markets = {
  tokens: '0x3360007fddf252ad1be2c89b69c2b068fc378daa952ba7f163c4a11628f55a4df523b3ef60006000a300',
  ether: '0x6000600060006000670de0b6b3a7640000335af100',
};

test.each(Object.entries(markets))(
  'who trades twice for %s reads of the first time only when it was as much',
  async (_, market) => {
    const { chain, mine, pay, wallet, world } = await startShop();
    const to = `0x${'70'.repeat(20)}`;
    await chain.call('anvil_setCode', to, market);
    // The market that hands out ether needs enough of it for three calls.
    await chain.call('anvil_setBalance', to, `0x${(9n * oneEther).toString(16)}`);
    // Ten million, then ten times as much, then the same again: only the last equals a trade
    // before it. Where nothing comes back for a call, a changed number doesn't make it a new one,
    // as the table of repeats further below shows.
    for (const amount of [10n ** 7n, 10n ** 8n, 10n ** 8n]) {
      await pay({ to, value: '0x0', data: `0xb6b55f25${amount.toString(16).padStart(64, '0')}` });
      await mine(wallet);
    }
    const repeated = [false, false, true].map((isRepeated) => ({ transaction: { isRepeated } }));
    expect(world.asked).toMatchObject(repeated);
  },
);

test('a page for another network calls a contract that is not there', async () => {
  const { chain, mine, pay, wallet, world } = await startShop();
  const dollarsElsewhere = '0x3c499c542cEF5E3811e1192ce70d8cC03d5c3359';
  const data = '0x1249c58b';
  const service = `0x${'72'.repeat(20)}`;
  // This address has no code either, but a nonce of 1 shows that it is in use, which is enough for
  // the call not to count as one to nobody.
  await chain.call('anvil_setNonce', service, '0x1');
  for (const order of [{}, tokens(5n), tokens(5n, dollarsElsewhere), { data }, { to: service, data }]) {
    await pay(order);
    await mine(wallet);
  }
  // In order: a plain payment needs no contract, the dollars have one, the token of another
  // network has none here, the payee has none for a call with data, and the service has been used.
  const calls = [false, false, true, true, false].map((callsNobody) => ({ transaction: { callsNobody } }));
  expect(world.asked).toMatchObject(calls);
});

/** A token that knows "increaseAllowance", and answers all else with what is allowed. */
const generousToken = '0x60003560e01c633950935114601a5760005460005260206000f35b6024356000540160005500';

test('who lets a page spend a little more again and again reads how much it is in all', async () => {
  const { chain, mine, pay, wallet, world } = await startShop();
  const to = `0x${'70'.repeat(20)}`;
  await chain.call('anvil_setCode', to, generousToken);
  for (const _ of ['first', 'second']) {
    await pay({ to, value: '0x0', data: `0x39509351${allowanceWords}` });
    await mine(wallet);
  }
  // It says so of what they have there, too.
  await pay({ to, value: '0x0', data: '0x12345678' });
  // Each call adds 7, but the question names the sum that the page may spend afterwards: 7, then 7
  // + 7 = 14.
  const allowances = [7n, 14n].map((amount) => ({ transaction: { intent: { amount } } }));
  expect(world.asked).toMatchObject([...allowances, { transaction: { held: { amount: 14n } } }]);
});

/** It is spoken to as tokens are, but allows all or nothing. */
const lender = '0x36604414600160243514151660145760006000fd5b600160005260206000f3';
/** It keeps collectibles, of which nobody here has the first one. */
const collection = '0x3660441415600d5760006000fd5b600160005260206000f3';

test('what a contract that is no token makes of a call is left open', async () => {
  const { chain, from, mine, pay, wallet, world } = await startShop();
  const garden = `0x${'71'.repeat(20)}`;
  await chain.addToken(garden, { name: 'Garden Coin', symbol: 'GARDEN', decimals: 18 });
  await chain.mint(garden, from, 500n);
  const [loans, pictures] = ['74', '75'].map((digits) => `0x${digits.repeat(20)}`);
  await chain.call('anvil_setCode', loans, lender);
  await chain.call('anvil_setCode', pictures, collection);
  await chain.mine();
  // The last 64 hex digits are the amount, so this allows the highest number there is.
  const everything = { ...allowance, data: allowance.data.replace(/.{64}$/, 'f'.repeat(64)) };
  // After the selector come three words: the owner, the payee as receiver, and 7 as the number of
  // the piece.
  const piece = `0x42842e0e${from.slice(2).toLowerCase().padStart(64, '0')}${allowanceWords}`;
  for (const order of [
    tokens(100n, loans),
    { ...everything, to: loans },
    tokens(100n, garden),
    { ...everything, to: garden },
    { to: pictures, value: '0x0', data: piece },
  ]) {
    // Being odd is only said to the person; the call still goes out.
    expect(await pay(order)).toMatchObject({ result: expect.any(String) });
    await mine(wallet);
  }
  // The lender answers like a token in part, so both calls to it are odd. The real token isn't,
  // nor is the transfer of a piece in the collection.
  const odd = [true, true, false, false, false].map((isOdd) => ({ transaction: { intent: { isOdd } } }));
  expect(world.asked).toMatchObject(odd);
});

test('who lets somebody spend tokens who is no contract reads that, also when a program runs in their account', async () => {
  const { chain, from, mine, page, pay, wallet, world } = await startShop();
  const [market = '', thief = ''] = ['76', '77'].map((digits) => `0x${digits.repeat(20)}`);
  await chain.call('anvil_setCode', market, '0x6000');
  // Code that begins with 0xef0100 and an address marks an ordinary account that runs the program
  // there. It isn't empty, but somebody still holds the key, so looking for code alone would miss
  // it.
  await chain.call('anvil_setCode', thief, `0xef0100${'76'.repeat(20)}`);
  const spenders = [market, thief, payee, from, '0x000000000022d473030f116ddee9f6b43ac78ba3'];
  for (const spender of spenders) {
    await pay(allowanceFor(spender.toLowerCase()));
    await mine(wallet);
    // The same spender is allowed by a signature as well, because a permit has to warn just as the
    // transaction does.
    const permit = { owner: from, spender, value: 100 };
    const data = typedDataOf(published.permit, permit, { verifyingContract: usdt.contract });
    await page.request('eth_signTypedData_v4', [from, data]);
  }
  const isForPerson = [false, true, true, false, false];
  // Each spender gives two questions in a row, the transaction and then the permit, with the same
  // expectation.
  expect(world.asked).toMatchObject(
    isForPerson.flatMap((isForPerson) => [
      { transaction: { intent: { isForPerson } } },
      { subject: { orders: [{ isForPerson }] } },
    ]),
  );
});

/** It keeps collectibles, and has no decimals. */
const album = '0x60003560e01c63313ce56714601957600160005260206000f35b60006000fd';

test('who takes an allowance back reads nothing of the spender, and who gives away the first collectible does', async () => {
  const { chain, mine, pay, wallet, world } = await startShop();
  const pictures = `0x${'73'.repeat(20)}`;
  await chain.call('anvil_setCode', pictures, album);
  for (const to of [usdt.contract, pictures]) {
    // 100 is 0x64, so the data ends in 64 and this turns the last word into zero. For dollars that
    // takes the allowance back; for a contract without decimals it means the piece with number 0.
    await pay({ ...allowance, to, data: allowance.data.replace(/64$/, '00') });
    await mine(wallet);
  }
  // Not every kind of intent has this field. `Reflect.get` gives undefined for those without it,
  // which is what is expected of an allowance taken back.
  const isForPerson = world.asked.map(
    (asked) => 'transaction' in asked && Reflect.get(asked.transaction.intent, 'isForPerson'),
  );
  expect(isForPerson).toEqual([undefined, true]);
  // It is that one alone.
  const intent = { amount: 1n, number: 0n, unlimited: false };
  expect(world.asked[1]).toMatchObject({ transaction: { intent } });
});

test('a price in collectibles is none where the contract keeps no such ones, and refuses no call', async () => {
  const { chain, from, page, world } = await startShop();
  const [wrapper = '', pictures = ''] = ['78', '79'].map((digits) => `0x${digits.repeat(20)}`);
  // There is code at this address, but it answers with nothing, unlike the collection below.
  await chain.call('anvil_setCode', wrapper, '0x00');
  await chain.call('anvil_setCode', pictures, collection);
  const offer = [{ itemType: 1, token: usdt.contract, startAmount: 5, endAmount: 5 }];
  for (const token of [wrapper, pictures]) {
    const paid = { itemType: 3, token, startAmount: 100, endAmount: 100, recipient: from };
    const data = typedDataOf(
      published.marketOrder,
      { offerer: from, offer, consideration: [paid] },
      { chainId: 1, verifyingContract: '0x0000000000000068F116a894984e2DB1123eB395' },
    );
    await page.request('eth_signTypedData_v4', [from, data]);
  }
  // Both orders are asked about. The price is left out where the contract doesn't answer as a
  // collection, and is 100 pieces where it does.
  expect(world.asked).toMatchObject([{ subject: { price: null } }, { subject: { price: { amount: 100n } } }]);
});

test('a node that says nothing of the spender hides nobody', async () => {
  const { node, pay, world } = await startShop();
  // The failure must not pass for "no code", which would call the spender a person. The person is
  // asked all the same, and the call counts as odd.
  node.methods.eth_getCode = () => {
    throw new RpcError(-32000, 'busy');
  };
  await pay(allowance);
  expect(world.asked).toMatchObject([{ transaction: { intent: { isForPerson: false, isOdd: true } } }]);
});

test('what a shared account has is not what the wallet has', async () => {
  const { from, page, world } = await startShop();
  const shared = { to: usdt.contract, data: allowance.data };
  const data = typedDataOf(published.sharedAccount, shared, { verifyingContract: payee });
  await page.request('eth_signTypedData_v4', [from, data]);
  // The holdings belong to the shared account that the signature is for, so 1 is expected and not
  // the 10,000,000 of the wallet.
  expect(world.asked[0]?.requester.holdings?.get(usdt.id)).toBe(1n);
});

/**
 * Tests above can use these constants because their bodies run after the whole module. The tables
 * of `test.each` below are built at once, so the constants have to stay above them.
 */
const tokens = (units: bigint, to = usdt.contract) => ({
  to,
  value: '0x0',
  data: erc20TransferCallData(units, payee),
});
/** Contracts don't read what follows. */
const padded = (order: ReturnType<typeof tokens>) => ({ ...order, data: `${order.data}00` });
/**
 * A transfer and an allowance have the same two words, so changing the selector is enough. Other
 * tests rely on the amount of 100, or 0x64, at the end: they replace it by `00` for nothing or
 * `ff` for 255.
 */
const allowance = { ...tokens(100n), data: tokens(100n).data.replace(/^0x.{8}/, '0x095ea7b3') };
/**
 * Puts another address in the payee's place. It needs `0x` and 40 digits, as a shorter one would
 * shift the amount.
 */
const allowanceFor = (spender: string) => ({
  ...allowance,
  data: allowance.data.replace(payee.slice(2).toLowerCase(), spender.slice(2)),
});

// Each flag in `repeated` belongs to the order at the same place and depends on those before it in
// the row, so the first is false throughout. In "coins or tokens", 100 wei are new, while 104 and
// 200 wei count as again, and so do 100 units of a token for the same payee. In the last row a
// call that differs in its number is a repeat, but the plain payment after it is not.
test.each([
  {
    what: 'but for ether that they wrap',
    orders: ['0x3e8', '0x3e8'].map((value) => ({
      to: '0xC02aaA39b223FE8D0A0e5C4F27eAD9083C756Cc2',
      value,
      data: '0xd0e30db0',
    })),
    repeated: [false, false],
  },
  {
    what: 'coins or tokens',
    orders: [{}, { value: '0x68' }, { value: '0xc8' }, tokens(100n), tokens(101n), tokens(200n)],
    repeated: [false, true, true, true, true, true],
  },
  {
    what: 'two of a collection, and an allowance that can be used up by now',
    orders: [tokens(100n, payee), tokens(101n, payee), padded(tokens(101n, payee)), allowance, allowance],
    repeated: [false, false, true, false, true],
  },
  {
    what: 'tokens with a little ether beside them',
    orders: ['0x0', '0x1'].map((value) => ({ ...tokens(10n ** 13n, payee), value })),
    repeated: [false, true],
  },
  {
    what: 'orders with numbers of their own',
    orders: ['0xb6b55f2501', '0xb6b55f2502'].map((data) => ({ value: '0x3e8', data })),
    repeated: [false, true],
  },
  {
    what: 'another payee of the same site',
    orders: [{}, { to: `0x${'72'.repeat(20)}` }],
    repeated: [false, true],
  },
  {
    what: 'an allowance in place of a payment, and the other way round',
    orders: [
      tokens(100n),
      allowance,
      { ...allowance, data: allowance.data.replace(/64$/, 'ff') },
      tokens(255n),
    ],
    repeated: [false, true, true, true],
  },
  {
    what: 'an allowance for somebody else, but for those who wait for a signature',
    orders: [
      '0x000000000022d473030f116ddee9f6b43ac78ba3',
      '0xc92e8bdf79f0507f65a392b0ab4667716bfe0110',
      payee,
      payee,
      usdt.contract ?? '',
    ].map((spender) => allowanceFor(spender.toLowerCase())),
    repeated: [false, false, false, true, true],
  },
  {
    what: 'calls that can take tokens, but not a payment after them',
    orders: [...['0xb6b55f2501', '0xb6b55f2502', '0xd0e30db0'].map((data) => ({ value: '0x0', data })), {}],
    repeated: [false, true, false, false],
  },
])(
  'who pays again reads that they have approved about the same before: $what',
  async ({ orders, repeated }) => {
    const { mine, pay, wallet, world } = await startShop();
    for (const order of orders) {
      await pay(order);
      // Without a block in between, the next payment would be refused as long as this one is
      // pending.
      await mine(wallet);
    }
    const isRepeated = world.asked.map(
      (request) => 'transaction' in request && request.transaction.isRepeated,
    );
    expect(isRepeated).toEqual(repeated);
  },
);

const permitted = { token: usdt.contract, amount: 100 };

// The second column names the field that gets a new number each time. In the last row that is the
// amount itself.
test.each([
  [published.transfer, 'validBefore', { to: payee, value: 100 }],
  [published.permitTransfer, 'nonce', { permitted, spender: payee }],
  [published.permit, 'nonce', { spender: payee, value: 100 }],
  ['Withdraw(address destination,uint256 amount,uint256 salt)', 'amount', { destination: payee }],
])(
  'who pays again by a signature reads that they have approved about the same: %s',
  async (type, number, message) => {
    const { from, page, world } = await startShop();
    // `entries` gives 0 and 1 as the salt beside the two times. Pages put fresh numbers into each
    // order, and these must not make the second one look new. As amounts they differ by 600,000 in
    // 1.79 million million, which is still about the same.
    for (const [salt, time] of [1_790_000_000_000, 1_790_000_600_000].entries()) {
      // The changing field is written last, so that it replaces one of the same name in the
      // message.
      const signed = { owner: from, from, salt, ...message, [number]: time };
      const data = typedDataOf(type, signed, { verifyingContract: usdt.contract });
      expect(await page.request('eth_signTypedData_v4', [from, data])).toMatchObject({
        result: expect.any(String),
      });
    }
    expect(world.asked).toMatchObject([false, true].map((isRepeated) => ({ subject: { isRepeated } })));
  },
);

test('who wraps ether and then signs its sale reads of no second time', async () => {
  const { from, mine, page, pay, wallet, world } = await startShop();
  // The default payee and 100 wei stay, so address and amount equal those of the sale below. What
  // keeps the two apart is that wrapping pays nobody.
  await pay({ data: '0xd0e30db0' });
  await mine(wallet);
  const data = typedDataOf(published.permitAuction, { permitted, spender: payee });
  await page.request('eth_signTypedData_v4', [from, data]);
  expect(world.asked[1]).toMatchObject({ subject: { isRepeated: false } });
});

const sale = [published.batchSale, { sellToken: usdt.contract, sellAmount: 100 }] as const;

// An allowance of 100 for the payee comes first. Signing a sale at that same contract merely uses
// it, so it's no repeat. A sale at another contract, or a permit beside the allowance, would give
// as much a second time.
test.each([
  ['its own market', payee, false, ...sale],
  ['another market', usdt.contract, true, ...sale],
  ['somebody else', usdt.contract, true, published.permit, { spender: payee, value: 100 }],
] as const)(
  'who has allowed something reads it again before they sign as much for %s',
  async (_, verifyingContract, isRepeated, type, message) => {
    const { from, mine, page, pay, wallet, world } = await startShop();
    await pay(allowance);
    await mine(wallet);
    const data = typedDataOf(type, { owner: from, ...message }, { verifyingContract });
    await page.request('eth_signTypedData_v4', [from, data]);
    expect(world.asked[1]).toMatchObject({ subject: { isRepeated } });
  },
);

test('what is still leaving is approved already, and what was refused is not', async () => {
  const { from, node, pay, world } = await startShop();
  const pays = 'https://pay.shop.example';
  await world.permissions.grant(pays, from.toLowerCase(), ['eth_accounts']);
  // Another origin of the same site: what one of them was paid counts when the other asks.
  const other = await world.pages.open(pays);
  const sign = () =>
    other.request('eth_signTypedData_v4', [
      from,
      typedDataOf(published.transfer, { from, to: from, value: 100 }, { verifyingContract: usdt.contract }),
    ]);
  // Payments get a yes and signatures a no. The node then refuses the payment, so neither of the
  // first two requests may count for later ones.
  world.answer = async (asked) => 'transaction' in asked;
  node.methods[send] = () => {
    throw new RpcError(-32000, 'exceeds block gas limit');
  };
  await pay(tokens(100n));
  await sign();
  delete node.methods[send];
  let signing: Promise<unknown> | undefined;
  world.answer = async (asked) => {
    const isPayment = 'transaction' in asked;
    if (isPayment) {
      // The timer lets the yes return first. The signature is then asked for while the payment is
      // on its way, neither before it was approved nor after it has arrived.
      setTimeout(() => {
        signing = sign();
      });
    }
    return isPayment;
  };
  await pay(tokens(100n));
  await signing;
  // The refused payment, the refused signature, and the payment tried again are all new. Only the
  // signature during the second payment meets something approved.
  const repeated = [false, false, false, true].map((isRepeated) => ({ isRepeated }));
  expect(
    world.asked.map((asked) => ('transaction' in asked ? asked.transaction : Reflect.get(asked, 'subject'))),
  ).toMatchObject(repeated);
});

test('a payment whose answer is lost gives its hash, and the same is not paid twice', async () => {
  const { mine, node, pay, received, wallet, world } = await startShop();
  // The node takes the transaction, but its answer never arrives, so the wallet can't tell whether
  // the payment is out.
  node.faults = { [send]: { losesAnswer: true } };
  const { result: hash } = await pay();
  expect(hash).toMatch(/^0x[\da-f]{64}$/);
  expect(world.told).toEqual(['No clear answer yet', expect.stringContaining('Check your activity')]);
  node.faults = {};
  // Emptied so that the next comparison sees the notice of the second request alone.
  world.told.length = 0;
  const { error } = await pay();
  expect(error).toEqual({ code: -32000, message: expect.stringContaining('did go out after all') });
  expect(world.told).toEqual(['Nothing was sent', error.message]);
  // The second request ends before the question, so nobody can approve the same payment twice by
  // mistake.
  expect(world.asked).toHaveLength(1);
  await mine(wallet);
  expect(await received()).toBe(100);
  expect(await activityOf(wallet)).toMatchObject([{ amount: -100n, confirmations: 1 }, {}, {}]);
});

// Each row has a name, a change made while the question is open, and the code and message that the
// page gets.
test.each<readonly [string, (shop: Awaited<ReturnType<typeof startShop>>) => unknown, unknown]>([
  ['a no', () => {}, [4001, 'User rejected the request.']],
  [
    'a yes after the site was disconnected',
    ({ from, world }) => world.bridge.revoke(shop, from.toLowerCase()),
    [4900, 'Active wallet changed.'],
  ],
  ['a yes after the app was locked', ({ world }) => world.session.lock(), [4900, 'Active wallet changed.']],
  ['a yes on a page that has gone', ({ page }) => page.leave(), [4001, 'User rejected the request.']],
])('after %s nothing leaves', async (_, change, error) => {
  const started = await startShop();
  const { broadcasts, pay, world } = started;
  const answer = Promise.withResolvers<boolean>();
  const isAsked = Promise.withResolvers<void>();
  world.answer = () => {
    isAsked.resolve();
    return answer.promise;
  };
  const paying = pay();
  // The change has to fall between question and answer. Made sooner, it would stop the request
  // before anybody was asked.
  await isAsked.promise;
  await change(started);
  // The name of the row decides the answer. The other three say yes, and the payment still must
  // not leave.
  answer.resolve(_ !== 'a no');
  const { error: given } = await paying;
  expect([given.code, given.message]).toEqual(error);
  expect(broadcasts()).toBe(0);
});

test('what the wallet can not pay is said before anybody is asked', async () => {
  const { pay, world } = await startShop();
  // Two ether are asked of a wallet that has one.
  expect(await pay({ value: `0x${(2n * oneEther).toString(16)}` })).toEqual({
    error: { code: -32000, message: 'Insufficient funds for this amount plus the network fee' },
  });
  // The call names the highest possible amount, which the contract refuses when it is tried out.
  // This too comes before the question.
  expect(await pay({ to: usdt.contract, data: `0xa9059cbb${'f'.repeat(128)}`, value: '0x0' })).toMatchObject({
    error: { code: -32000, message: expect.stringContaining('The contract rejected this call') },
  });
  expect(world.asked).toEqual([]);
});

/** Calls whom the first 20 bytes name with all that follows, as the programs of smart accounts do for their owner. */
const forwarder = '0x60143603601460003760006000601436036000600060003560601c5af100';

test('whoever has a program in the account is told that a call of it can take everything, and a signed hash', async () => {
  const { chain, from, mine, page, pay, wallet, world } = await startShop();
  const sign = (bytes: number) => page.request('personal_sign', [`0x${'ab'.repeat(bytes)}`, from]);
  const program = `0x${'70'.repeat(20)}`;
  await chain.call('anvil_setCode', program, forwarder);
  // The first 20 bytes are the token's address and the rest is a transfer of all ten dollars, in
  // the form that the forwarder expects.
  const data = `${usdt.contract}${erc20TransferCallData(10_000_000n, payee).slice(2)}`;
  const order = { to: from, value: '0x0', gas: '0x30d40', data };
  // No program runs in the account yet, so this call to itself moves nothing.
  expect(await pay(order)).toMatchObject({ result: expect.any(String) });
  await mine(wallet);
  await sign(32);
  // From here on the account runs the forwarder, and the same data turns into a transfer from the
  // account.
  await chain.call('anvil_setCode', from, `0xef0100${program.slice(2)}`);
  await sign(32);
  await sign(31);
  expect(await pay({ ...order, data: `${data}00` })).toMatchObject({ result: expect.any(String) });
  await mine(wallet);
  // Both conditions are needed for the warning on a signature: 32 bytes, the length of a hash, and
  // a program in the account. Before the program, or with 31 bytes, it stays away.
  expect(world.asked).toMatchObject([
    { transaction: { callsOwnProgram: false } },
    ...[false, true, false].map((mayOrderAccount) => ({ subject: { mayOrderAccount } })),
    { transaction: { callsOwnProgram: true, intent: { kind: 'contractCall', value: 0n } } },
  ]);
  // All the dollars have moved although the order's value was zero, which shows that the warning
  // was about something real. The first order can't have done it, or nothing would have been left
  // for the second.
  const balance = { to: usdt.contract, data: erc20BalanceOfCallData(payee) };
  expect(Number(await chain.call('eth_call', balance, 'latest'))).toBe(10_000_000);
});
