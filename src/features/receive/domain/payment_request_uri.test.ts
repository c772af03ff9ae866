/*
 * Pins the exact text of the payment links, then checks that the app's own parser gets the same
 * payment back out of them. The first tables compare whole strings built for the placeholder
 * `ADDRESS`. The last block goes the full way for every coin: build, parse, resolve the asset,
 * compare with what went in. Tickers and memos there are full of characters that have a meaning in
 * links, so that a missing escape shows up as a wrong field.
 */
import { describe, expect, test } from 'vitest';
import { zanoPayLinkDomain } from '#/config/deployment';
import type { Asset } from '#/core/assets/asset';
import { nativeAsset } from '#/core/assets/native_asset';
import { VerifiedAssets, verifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import { decimalToAtomic } from '#/core/money/decimal_to_atomic';
import { parsePaymentRequest } from '#/core/payment_links/parse_payment_request';
import { PaymentRequest } from '#/core/payment_links/payment_request';
import { resolveRequestedAsset } from '#/core/payment_links/resolve_requested_asset';
import { buildPaymentUri, buildShareablePaymentLink, hasPaymentRequestUri } from './payment_request_uri';

const { monero, bitcoin, ethereum, zcash, tron, bitcoinCash, solana } = CoinType;
const { tdUsd, usdcOnEthereum, usdcOnSolana, usdtOnTron } = VerifiedAssets;
const tdUsdId = tdUsd.id;

const zcashMemo = 'SW52b2ljZSA0Mg'; // "Invoice 42"

// A bare coin stands for its native asset. An amount that is no plain decimal above zero, such as
// "0x10" or "-1", is left out and the rest of the link stays. Extra digits are treated
// differently: for 0.123456789, Bitcoin rounds up to 0.12345679 while Bitcoin Cash cuts off at
// 0.12345678.
test.each<readonly [asset: Asset | CoinType, amount: string, memo: string, uri: string]>([
  [tron, '5', '', 'ADDRESS'],
  [usdtOnTron, '5', '', 'ADDRESS'],
  [monero, '1.50', '', 'monero:ADDRESS?tx_amount=1.5'],
  [monero, '0x10', '', 'monero:ADDRESS'],
  [monero, 'Infinity', '', 'monero:ADDRESS'],
  [bitcoin, '.5', 'ignored', 'bitcoin:ADDRESS?amount=0.5'],
  [bitcoin, '0.123456789', '', 'bitcoin:ADDRESS?amount=0.12345679'],
  [bitcoin, '0', '', 'bitcoin:ADDRESS'],
  [bitcoinCash, '0.123456789', '', 'bitcoincash:ADDRESS?amount=0.12345678'],
  [bitcoinCash, '0.000000001', '', 'bitcoincash:ADDRESS'],
  [ethereum, '1', '', 'ethereum:ADDRESS?value=1000000000000000000'],
  [ethereum, '-1', '', 'ethereum:ADDRESS'],
  [usdcOnEthereum, '2.5', '', `ethereum:${usdcOnEthereum.contract}/transfer?address=ADDRESS&uint256=2500000`],
  [usdcOnEthereum, '', '', `ethereum:${usdcOnEthereum.contract}/transfer?address=ADDRESS`],
  [zcash, '2', ' Invoice 42 ', `zcash:ADDRESS?amount=2&memo=${zcashMemo}`],
  [zcash, '', 'Invoice 42', `zcash:ADDRESS?memo=${zcashMemo}`],
  [solana, '0.5', '', 'solana:ADDRESS?amount=0.5'],
  [solana, '0.0000000001', '', 'ADDRESS'],
  [usdcOnSolana, '3', '', `solana:ADDRESS?amount=3&spl-token=${usdcOnSolana.contract}`],
  [usdcOnSolana, '', '', `solana:ADDRESS?spl-token=${usdcOnSolana.contract}`],
  [tdUsd, ' 007.50 ', '', `zano:action=send&address=ADDRESS&asset_id=${tdUsdId}&amount=007.50`],
  [tdUsd, '0', '', `zano:action=send&address=ADDRESS&asset_id=${tdUsdId}`],
])('%s, amount "%s", memo "%s"', (unit, amount, memo, uri) => {
  const asset = unit instanceof CoinType ? nativeAsset(unit) : unit;
  expect(buildPaymentUri({ address: 'ADDRESS', amount, asset, memo })).toBe(uri);
});

test('the link to the web page of Zano', () => {
  // The apostrophe has to become %27, the space a plus, and the lone surrogate the replacement
  // character, whose three bytes are EF BF BD.
  const asset = tdUsd.copyWith({ ticker: "€'s & more\uD800" });
  // An empty amount still has its key here, while the `zano:` link leaves the key out.
  expect(buildShareablePaymentLink({ address: 'Zx1', amount: '', asset, memo: '' })).toBe(
    `https://${zanoPayLinkDomain}/pay?amount=&asset=%E2%82%AC%27s+%26+more%EF%BF%BD&asset_id=${tdUsdId}&to=Zx1`,
  );
});

test.each(['BitcoinCash:qpm2', 'bitcoincash:qpm2'])('%s gets no second scheme', (address) => {
  const asset = nativeAsset(bitcoinCash);
  // The address already has its scheme, in whatever case, so the result has to begin with the
  // address as given.
  expect(buildPaymentUri({ address, amount: '1', asset, memo: '' })).toBe(`${address}?amount=1`);
});

test('no memo for a transparent address, and never half a character', () => {
  // Goes through both the builder and the parser, so it returns what a payer's wallet would read.
  const memoOf = (address: string, memo: string) =>
    parsePaymentRequest(buildPaymentUri({ address, amount: '', asset: nativeAsset(zcash), memo })).memo;
  expect(memoOf('t1abc', 'rent')).toBeNull();
  // The euro sign takes three bytes, so the memo would have 513, one more than a Zcash memo holds.
  // The whole sign goes, which leaves 510 bytes and not 512 with a broken end.
  expect(memoOf('u1abc', `${'a'.repeat(510)}€`)).toBe('a'.repeat(510));
});

/** What strangers call their tokens, and what people write to each other. */
const strangeTexts = ['a=b&amount=9#?', '100% + 1', 'שלום\u202E', '🦓\n"<b>"', 'memo=%FF', '&to=Zx9'];

describe.each(CoinType.values)('a $name wallet reads its own requests', (coin) => {
  const address = sampleAddresses[coin.name];
  // The set keeps a native asset that is also in the verified list from being tested twice.
  const assets = [...new Set([nativeAsset(coin), ...verifiedAssets])]
    .filter((asset) => asset.chainCoin === coin)
    .map((asset, index) => asset.copyWith({ ticker: strangeTexts[index % strangeTexts.length] }));

  // Amounts are compared in atomic units, as the links may write the same amount in different
  // ways.
  const unitsOf = (amount: string | null, { decimals }: Asset) => decimalToAtomic(amount ?? '', decimals);

  test.each([
    ['code', buildPaymentUri],
    ['link', buildShareablePaymentLink],
  ])('%s', (_, build) => {
    for (const asset of assets) {
      // With twelve decimals the last amount has 19 digits, more than a `number` can hold exactly.
      for (const amount of ['', '2.5', '0.0001', '1234567.0009']) {
        for (const memo of ['', ...strangeTexts]) {
          const request = parsePaymentRequest(build({ address, amount, asset, memo }));
          if (!hasPaymentRequestUri(asset)) {
            // Only the bare address was written, so neither the amount nor the memo can come back.
            expect(request).toEqual(PaymentRequest.empty.copyWith({ address }));
            continue;
          }
          const { atomicAmount, assetId } = request;
          expect(request).toMatchObject({ address, problem: null, isSupported: true });
          // Both a coin other than Zcash and an empty memo end up as null here.
          expect(request.memo).toBe((coin === zcash && memo) || null);
          // Ethereum links carry atomic units, such as 2500000 for 2.5 USDC, and the others
          // decimal text, so the request fills one field or the other.
          expect(atomicAmount === null ? unitsOf(request.amount, asset) : BigInt(atomicAmount)).toBe(
            unitsOf(amount, asset),
          );
          // A link without an asset id means the coin itself.
          const requested =
            assetId === null ? nativeAsset(coin) : resolveRequestedAsset(assetId, assets, null);
          // Only the ids are compared, because the assets under test are copies with another
          // ticker.
          expect(requested?.id).toBe(asset.id);
        }
      }
    }
  });
});
