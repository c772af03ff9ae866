/*
 * Runs the codecs of `cloudSections` on a sample text for each section. A sample must come out as
 * the same text after decoding and encoding, and a record with one change must be refused for the
 * expected reason. The refusals start from the first live record of a sample, so they depend on
 * what that record holds. Cases that need an id or values of their own follow, and at the end a
 * schema version that the codecs don't know.
 */
import { expect, test } from 'vitest';
import type { JsonObject } from '../../../utils/json_object';
import { jsonDouble } from '../json/json_numbers';
import { RecordSet } from '../records/record_set';
import texts from '../testing/sections.json';
import { utf8Bytes } from '../utf8_bytes';
import type { SectionCodec } from './section_codec';
import { cloudSections } from './section_registry';

const sections = new Map(Object.entries(texts));

function codecOf(name: string): SectionCodec {
  // `expect.fail` throws, so callers get a codec and need no check for undefined.
  return cloudSections.get(name) ?? expect.fail(name);
}

/** A good record of the section. */
function recordOf(name: string): { readonly id: string; readonly data: JsonObject } {
  // `decode` doesn't apply the rules of the section, so it takes the call of `accepts` on the
  // unchanged data, further down, to show that this record is good.
  const [record] = codecOf(name).decode(utf8Bytes(sections.get(name) ?? '')).live;
  return record ?? expect.fail(name);
}

test.each([...sections])('%s is written as it was read', (name, text) => {
  const set = codecOf(name).decode(utf8Bytes(text));
  // `encode` validates all live records before it writes, so this also proves that the samples
  // keep the rules. It writes canonical JSON, so a sample has to be in that form to come out the
  // same.
  expect(new TextDecoder().decode(codecOf(name).encode(set))).toBe(text);
});

/**
 * Has the form of a fingerprint, so putting it into a record breaks only the link between the
 * wallet and the record id. Upper case changes nothing but the prefix, and that is enough for a
 * refusal.
 */
const wallet = `fp1:${'0'.repeat(64)}`;

// A check stops at its first refusal, so a change must get past the earlier rules to reach the one
// it is for. In preferences, the value 'true' alone fails against the type bool. With the type
// changed to string as well, value and type agree, and the key's expected type refuses it.
test.each<[string, object, string]>([
  ['contacts', { phone: '1' }, 'unexpected field "phone"'],
  ['contacts', { name: null }, 'name must be a non-empty string'],
  ['contacts', { alias: '' }, 'address or alias required'],
  ['contacts', { alias: '@zoe', address: 'x' }, 'alias must not carry a leading @'],
  ['contacts', { createdAtMs: -1 }, 'createdAtMs must be an int >= 0'],
  ['contacts', { updatedAtMs: jsonDouble(5) }, 'updatedAtMs must be an int >= 0'],
  ['tx_notes', { wallet: wallet.toUpperCase() }, 'wallet must be a wallet fingerprint'],
  ['tx_notes', { txId: 'b2' }, 'record id must be <wallet>|<key>'],
  ['sent_recipients', { address: '' }, 'address must be a non-empty string'],
  ['sent_recipients', { wallet }, 'record id must be <wallet>|<key>'],
  ['swaps', { wallet: 'w-1' }, 'wallet must be a wallet fingerprint'],
  ['swaps', { route: 'bridge' }, 'route must be one of native/cross'],
  ['swaps', { status: undefined }, 'status must be a non-empty string'],
  ['swaps', { amountFrom: '1.5' }, 'amountFrom must be a decimal integer string'],
  ['bookmarks', { iconAsset: 1 }, 'iconAsset must be a string'],
  ['bookmarks', { curated: 'yes' }, 'curated must be a bool'],
  ['hidden_dapps', { url: '' }, 'unexpected field "url"'],
  ['direct_deposit', { zanoAddress: 'Zx' }, 'record id must be the zanoAddress'],
  ['direct_deposit', { addresses: [] }, 'addresses must be an object'],
  ['direct_deposit', { addresses: { BTC: 1 } }, 'addresses.BTC must be a string'],
  ['direct_deposit', { fee: { basePercent: 1, markupBps: '1' } }, 'fee.markupBps must be a number'],
  ['direct_deposit', { minSwapUsd: null }, 'minSwapUsd must be a number'],
  ['aliases', { wallet }, 'record id must be the wallet fingerprint'],
  ['aliases', { aliases: ['@zoe'] }, 'aliases must be a list of bare alias strings'],
  ['custom_nodes', { address: 'tcp://a:1' }, 'address must be bare host:port; use scheme'],
  ['custom_nodes', { coin: 'zcash' }, 'record id must be <coin>|<address>'],
  ['user_tokens', { decimals: 1.5 }, 'decimals must be an int >= 0'],
  ['asset_visibility', { state: 'hidden' }, 'state must be one of enabled/disabled'],
  ['asset_order', { order: [''] }, 'order must be a list of asset ids'],
  ['shared_notes_config', { enabled: null }, 'enabled must be a bool'],
  ['preferences', { type: 'double' }, 'type must be one of bool/string/int'],
  ['preferences', { value: 'true' }, 'value does not match type bool'],
  ['preferences', { type: 'string', value: 'true' }, 'expected type bool'],
])('%s refuses %o', (name, change, detail) => {
  const { data, id } = recordOf(name);
  // The merge is shallow: `status: undefined` replaces the value of the sample and so acts as a
  // missing field, and a nested object such as `fee` is replaced whole.
  const changed = { ...data, ...change };
  expect(() => codecOf(name).validate(id, changed)).toThrow(detail);
  // The same record without the change must be accepted, or the refusal might have another cause.
  expect([codecOf(name).accepts(id, data), codecOf(name).accepts(id, changed)]).toEqual([true, false]);
});

// 'sepia' has the right type for theme_mode and fails only at the list of allowed values.
test.each<[string, string, object]>([
  ['preferences', 'theme_mode', { type: 'string', value: 'sepia' }],
  ['removed_seeds', 'w-1', { removedAtMs: 1 }],
  ['removed_seeds', wallet, { removedAtMs: '1' }],
])('%s refuses "%s" with %o', (name, id, data) => {
  expect(codecOf(name).accepts(id, { ...data })).toBe(false);
});

// The first key has no expected type, so any of the three will do, and an int may be negative or a
// bigint. Zero is the lowest time allowed, and an amount of null counts as absent.
test.each<[string, string, object]>([
  ['preferences', 'of_a_later_version', { type: 'int', value: -5n }],
  ['removed_seeds', wallet, { removedAtMs: 0 }],
  ['swaps', 's', { ...recordOf('swaps').data, amountFrom: ' -0x1F ', amountTo: null }],
  ['direct_deposit', 'Zx', { ...recordOf('direct_deposit').data, zanoAddress: 'Zx', addresses: {} }],
])('%s takes "%s" with %o', (name, id, data) => {
  expect(codecOf(name).accepts(id, { ...data })).toBe(true);
});

test('a section of a later version is not misread', () => {
  const contacts = codecOf('contacts');
  const bytes = utf8Bytes('{"schemaVersion":2,"records":[]}');
  // Reading refuses only a version above the codec's own. Writing refuses any other version,
  // before it looks at a record.
  expect(() => contacts.decode(bytes)).toThrow('generation requires reader v2, this app reads v1');
  expect(() => contacts.encode(new RecordSet(2))).toThrow('section "contacts": encode expects schema v1');
});
