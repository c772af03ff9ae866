/*
 * Compares whole sentences, so a change in wording, number format or choice of message shows up
 * here. Each row is a failure and the text expected for it, always for a Tron wallet.
 */
import { expect, test } from 'vitest';
import { nativeAsset } from '#/core/assets/native_asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { type Failure, NetworkFailure, ValidationFailure } from '#/core/error/failures';
import { NativeFeeShortfallFailure } from '#/core/error/native_fee_shortfall';
import { BridgeDepositBelowMarketFailure } from '../../domain/bridge/bridge_deposit_failures';
import { SwapDepositAmountChangedFailure } from '../../domain/orders/swap_deposit_amount_changed_failure';
import { SwapQuoteExpiredFailure } from '../../domain/orders/swap_quote_expired_failure';
import { swapFailureMessage } from './swap_failure_message';

const { usdtOnEthereum: usdt } = VerifiedAssets;
const trx = nativeAsset(CoinType.tron);
/**
 * In units of a millionth of a dollar: 960_000_000n reads as $960.00 and 1_000_000_000n as
 * $1,000.00. The gap of 40 in 1,000 is the 4% in the sentence.
 */
const values = { bridgeValue: 960_000_000n, marketValue: 1_000_000_000n };

// Some rows come in pairs that differ in one detail. The field 'depositExtraId' has its own
// sentence, while 'amount' gets the general one. USDT has six decimals, so 1_000_000_001n must
// read 1,000.000001, with its last digit kept. An order amount of 0n can't be agreed to and leads
// to the advice to cancel.
test.each<[Failure, string]>([
  [new NativeFeeShortfallFailure('', trx), 'Not enough TRX to cover the network fee.'],
  [
    new NativeFeeShortfallFailure('', trx, 1_500_000n),
    'Not enough TRX to cover the network fee. You need 1.5 TRX.',
  ],
  [
    new ValidationFailure('', 'depositExtraId'),
    "The provider needs a memo or tag on this deposit, and the wallet can't add one to a transfer, so nothing was sent. Cancel this swap and pick another provider.",
  ],
  [new ValidationFailure('', 'amount'), "Some details aren't valid. Please review and try again."],
  [
    new SwapDepositAmountChangedFailure(usdt, 1_000_000_001n, 1_234_500_000n),
    'The provider asks for 1,234.5 USDT. You reviewed 1,000.000001 USDT.',
  ],
  [
    new SwapDepositAmountChangedFailure(usdt, 1n, 0n),
    "The provider's order names no amount the wallet can send, so nothing was sent. Cancel this swap and pick another provider.",
  ],
  [
    new BridgeDepositBelowMarketFailure('', 1n, values),
    "You could get as little as $960.00 for ETH worth about $1,000.00 at the market price: 4% less, before the bridge's fee. Deposit anyway only if that is fine with you.",
  ],
  [
    new SwapQuoteExpiredFailure(),
    'This fixed quote has expired or is about to, so nothing was sent. Cancel this swap and start again.',
  ],
  [new NetworkFailure('socket closed'), 'No connection. Check your internet and try again.'],
])('%#: $1', (failure, sentence) => {
  expect(swapFailureMessage(failure, CoinType.tron)).toBe(sentence);
});
