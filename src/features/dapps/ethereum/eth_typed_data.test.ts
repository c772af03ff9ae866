/*
 * Checks that typed data is signed just as it is shown, or else refused. Recorded samples fix the
 * digests, summaries and error texts; data built here then tries ill-typed values, other chains,
 * extreme depth or size, and misleading names. `parse` itself checks only the outer shape and the
 * chain, so most refusals come once `digest` or `summary` is read, and the expectations read those
 * getters inside the function that should throw.
 */
import { bytesToHex } from '@noble/hashes/utils.js';
import { expect, test } from 'vitest';
import vectors from '../testing/web_app_ethereum.json';
import { EthTypedData } from './eth_typed_data';
import type { TypedDataVersion } from './typed_data_hasher';

const { typedData } = vectors;
const parse = (data: unknown, version = 'V4') => EthTypedData.parse(data, version as TypedDataVersion);

test.each(typedData.filter(({ digest }) => digest))('signs and shows $what', (sample) => {
  const data = parse(sample.data, sample.version);
  expect(`0x${bytesToHex(data.digest)}`).toBe(sample.digest);
  expect(data.summary).toEqual({
    name: sample.name,
    primaryType: sample.type,
    verifyingContract: sample.contract,
    fields: sample.rows,
  });
});

test.each(typedData.filter(({ error }) => error))('refuses $what', ({ data, error = '', version }) => {
  // `toThrow` looks for a part of the message, so a sample's text can be cut short with "…", which
  // is taken out here.
  expect(() => parse(data, version).digest).toThrow(error.replace('…', ''));
});

/**
 * `more` is spread last: it can add types and also replace the empty `EIP712Domain`.
 */
const typed = (type: string, value: unknown, more: object = {}) => ({
  types: { EIP712Domain: [], Note: [{ name: 'value', type }], ...more },
  primaryType: 'Note',
  domain: {},
  message: { value },
});

// Numbers stand just outside their range: `uint8` ends at 255, `int8` at 127. 2 ** 60 fits
// `uint256`, but is past the integers that a JavaScript number holds reliably. `constructor` isn't
// declared, though plain objects inherit a member of that name.
test.each([
  ['bool', 'false'],
  ['string', null],
  ['string', 5],
  ['bytes', 'text'],
  ['bytes4', '0x0102'],
  ['bytes33', `0x${'00'.repeat(33)}`],
  ['address', '0x01'],
  ['uint8', 256],
  ['int8', 128],
  ['uint256', -1],
  ['uint256', 1.5],
  ['uint256', 2 ** 60],
  ['uint256', ''],
  ['uint7', 1],
  ['uint8[2]', [1]],
  ['constructor', {}],
  ['Note', 'text'],
  ['string) Other(', 'text'],
])('refuses a %s that is %j: people would read another than is signed', (type, value) => {
  expect(() => parse(typed(type, value)).digest).toThrow('typed data cannot be encoded: ');
});

test.each([
  [137n, '137 must match the active chain 1'],
  [1n, null],
  [2n ** 255n + 137n, null],
])('a contract can name its network by its salt: %s', (salt, refusal) => {
  // The chain id is right, so the salt alone decides. 137 fits in 64 bits and is refused; 2 ** 255
  // + 137 doesn't, so it isn't taken for a chain's number. The capital "0X" needs the lowercasing
  // before the salt is parsed.
  const domain = { chainId: 1, salt: `0X${salt.toString(16).padStart(64, '0')}` };
  const types = { EIP712Domain: [{ name: 'salt', type: 'bytes32' }] };
  const sign = () => parse({ ...typed('string', 'Hi', types), domain }).digest;
  if (refusal) {
    expect(sign).toThrow(refusal);
  } else {
    expect(sign()).toHaveLength(32);
  }
});

test('who signs a domain is not shown a message', () => {
  const data = { ...typed('string', 'Free gift'), primaryType: 'EIP712Domain' };
  expect(parse(data).summary.fields).toEqual([]);
});

test('data too deep to walk through is refused', () => {
  const depth = 50_000;
  const text = `${'{"value":'.repeat(depth)}null${'}'.repeat(depth)}`;
  const data = parse({ ...typed('Note', null), message: { value: JSON.parse(text) } });
  // `digest` measures the depth first and stops at its limit. `summary` doesn't, and relies on
  // `encodable` to turn whatever the walk throws, even a stack overflow, into the same refusal.
  expect(() => data.digest).toThrow('typed data cannot be encoded: ');
  expect(() => data.summary).toThrow('typed data cannot be encoded: ');
  // `more` is outside the signed message, but the depth is measured over all that the page sent.
  const unsigned = { ...typed('string', 'Hello'), more: JSON.parse(text) };
  expect(() => parse(unsigned).digest).toThrow('typed data cannot be encoded: ');
});

const membersOf = (type: string, count = 40_000) =>
  Array.from({ length: count }, (_, place) => ({ name: `member${place}`, type }));
/**
 * The last type, `Item999`, names an `Item1000` that nobody declares.
 */
const longChain = Object.fromEntries(
  Array.from({ length: 1_000 }, (_, place) => [
    `Item${place}`,
    [{ name: 'next', type: `Item${place + 1}` }, ...membersOf('bool', 60)],
  ]),
);
/**
 * With 100 levels the value stays below the depth limit of 200, so something else has to refuse
 * the chain.
 */
const nest = (depth: number): object | null => (depth === 0 ? null : { next: nest(depth - 1) });

/** What this process has worked since then: a busy machine doesn't count. */
const millisecondsSince = (started: NodeJS.CpuUsage) => process.cpuUsage(started).user / 1_000;

// `A` and `B` name each other 40,000 times: following each member anew would take 1.6 billion
// steps for one round alone.
test.each([
  ['a million values', typed('uint8[]', Array(1_000_000).fill(1))],
  ['a long chain of types', typed('Item0', nest(100), longChain)],
  ['types with thousands of members', typed('A', null, { A: membersOf('B'), B: membersOf('A') })],
])('%s bring nothing to a halt', (_, data) => {
  const started = process.cpuUsage();
  expect(() => parse(data).digest).toThrow('typed data cannot be encoded: ');
  expect(millisecondsSince(started)).toBeLessThan(2_000);
});

test('what is nested deeply takes no more room than it has to', () => {
  // With two spaces a level, some 1,000 lines at about 190 levels would need over 380,000
  // characters for indentation alone.
  const deep = JSON.parse(`${'['.repeat(190)}${'0,'.repeat(1_000)}0${']'.repeat(190)}`);
  expect(parse({ ...typed('string', 'Hello'), deep }).prettyJson.length).toBeLessThan(70_000);
});

test('5,000 fields are read at once, and a large number keeps its digits', () => {
  const items = Array.from({ length: 5_000 }, (_, place) => ({ amount: `${place}` }));
  const data = parse(typed('Item[]', items, { Item: [{ name: 'amount', type: 'uint256' }] }));
  const started = process.cpuUsage();
  expect(data.digest).toHaveLength(32);
  expect(data.summary.fields).toHaveLength(5_000);
  expect(millisecondsSince(started)).toBeLessThan(600);
  // The number is put in as text, since a JavaScript number would round it before `parse` saw it.
  const text = JSON.stringify(typed('uint256', 0)).replace('"value":0', '"value":12345678901234567890');
  expect(parse(text).prettyJson).toContain('\n    "value": 12345678901234567890\n  }');
});

test("a type can't pass for another one whose fields stay hidden", () => {
  const bytes = `0x${'ab'.repeat(32)}`;
  const domain = { types: { EIP712Domain: [] }, domain: {} };
  const disguised = (primaryType: string, name: string) => ({
    ...domain,
    types: { ...domain.types, [primaryType]: [{ name, type: 'bytes32' }] },
    primaryType,
    message: { [name]: bytes },
  });
  // A type is hashed as its name and its members in brackets. This one would read "Order(Item
  // item)Item(bytes32 id)", just like an `Order` that holds an `Item`.
  expect(() => parse(disguised('Order(Item item)Item', 'id')).digest).toThrow('cannot be encoded');
  // Likewise this member would read "Order(bytes32 id,uint256 amount)", with an amount that no
  // field shows.
  expect(() => parse(disguised('Order', 'id,uint256 amount')).summary).toThrow('cannot be encoded');
  // Contracts read the hash of such a struct as that of a list: here of two enormous numbers.
  const list = typed('uint256[]', { note: 'Hello' }, { 'uint256[]': [{ name: 'note', type: 'string' }] });
  expect(() => parse(list).digest).toThrow('cannot be encoded');
  expect(() => parse(list).summary).toThrow('cannot be encoded');
  // Colons and dollar signs can't imitate that notation, so such names must still be accepted.
  expect(parse(disguised('Exchange:Order', 'id')).summary.fields).toEqual([['id', bytes]]);
  const named = typed('Order$V2', { id: 5 }, { Order$V2: [{ name: 'id', type: 'uint8' }] });
  expect(parse(named).digest).toHaveLength(32);
});

// Markets and "Permit2" let whoever gets the signature name a part of what is signed.
test.each(['permitted', '', 'permitted.amount', 'permitted[0]'])(
  'nor can a field "%s" hide others, or pass for one of them',
  (name) => {
    // "permitted.amount" would have the same path as the amount inside `permitted`. For the name
    // "permitted" the later key of `message` wins, so that object carries a greeting too:
    // otherwise a missing value could cause the refusal instead of the name.
    const data = {
      types: {
        EIP712Domain: [],
        Order: [
          { name: 'permitted', type: 'Tokens' },
          { name, type: 'Visit' },
        ],
        Tokens: [{ name: 'amount', type: 'uint256' }],
        Visit: [{ name: 'greeting', type: 'string' }],
      },
      primaryType: 'Order',
      domain: {},
      message: { [name]: { greeting: 'Hello' }, permitted: { amount: 5, greeting: 'Hello' } },
    };
    expect(() => parse(data).digest).toThrow('cannot be encoded');
    expect(() => parse(data).summary).toThrow('cannot be encoded');
  },
);
