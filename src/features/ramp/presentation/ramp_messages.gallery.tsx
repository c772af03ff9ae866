/*
 * Shows the states in which something other than the plain form is seen, and the notices that
 * appear once. screensOf prepares the states and each goes to a sample phone; noticesOf prepares
 * the notices, rampNoticeText words them and NoticeSample puts each text into a snack bar of its
 * own. The exported component shares its name with the message catalogue but isn't it.
 */
import { useState } from 'react';
import { nativeAsset } from '#/core/assets/native_asset';
import type { CoinType } from '#/core/coins/coin_type';
import { type Failure, NetworkFailure, ServerFailure } from '#/core/error/failures';
import { NativeFeeShortfallFailure } from '#/core/error/native_fee_shortfall';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { SnackBarHost } from '#/toolkit/overlays/snack_bar_host';
import { SnackBars } from '#/toolkit/overlays/snack_bars';
import {
  RampDepositMismatchFailure,
  RampDepositNotCoveredFailure,
  RampDepositTimeoutFailure,
  RampOrderClosedFailure,
  RampOrderNotStoredFailure,
  RampRequestFailure,
  RampUnavailableFailure,
} from '../domain/ramp_failures';
import { RampPhone } from '../testing/ramp_phone';
import { sampleRampConfig, sampleRampOrder, sampleRampState, tradedCoin } from '../testing/sample_ramp';
import { RampNotice, type RampNoticeKind } from './state/ramp_fields';
import type { RampState } from './state/ramp_state';
import { rampNoticeText } from './texts/ramp_notice_text';

/**
 * The relative position makes the box the containing block for absolutely placed content inside
 * it.
 */
const edge = { position: 'relative', height: 170, margin: '0 -20px' } as const;
/** The longest time that a timer knows. */
const endless = 2 ** 31 - 1;

/** All that stands in the form's place, and all that is said above it. */
export default function RampMessages({ coin: phoneCoin }: GalleryPageProps) {
  const coin = tradedCoin(phoneCoin);
  return (
    <Samples>
      {Object.entries(screensOf(coin)).map(([title, state]) => (
        <Sample key={title} title={title}>
          <RampPhone state={state} height={480} />
        </Sample>
      ))}
      <Sample title="What is said once">
        {noticesOf(coin).map((notice) => (
          <NoticeSample key={notice.serial} text={rampNoticeText(notice, coin)} />
        ))}
      </Sample>
    </Samples>
  );
}

function screensOf(coin: CoinType): Record<string, RampState> {
  const buy = sampleRampState(coin);
  const sell = buy.copyWith({ flow: 'sell' });
  // Serves as a sample itself and as the base of the two that add a loadFailure.
  const unreached = buy.copyWith({ config: null, load: 'failure' });
  // Returns an object with the single field config, so the result can go straight into copyWith or
  // be spread beside other changes, as in the sample with a waiting sale.
  const config = (changes: Parameters<typeof sampleRampConfig>[0]) => ({ config: sampleRampConfig(changes) });
  return {
    Loading: buy.copyWith({ config: null, load: 'loading' }),
    'Not reached': unreached,
    'No connection': unreached.copyWith({ loadFailure: new NetworkFailure('') }),
    'Not there yet': unreached.copyWith({ loadFailure: new RampUnavailableFailure('') }),
    'No purchases here': buy.copyWith(config({ buyAllowed: false })),
    'No sales here, but one waits': sell.copyWith({
      ...config({ sellAllowed: false }),
      orders: [sampleRampOrder(coin)],
    }),
    'Nothing to buy': buy.copyWith(config({ assets: new Map() })),
    'Nothing to sell': sell.copyWith(config({ assets: new Map() })),
    'Test mode': buy.copyWith(config({ environment: 'sandbox' })),
    'The deposit is asked for': sell.copyWith({ depositStage: 'verifying' }),
    'The deposit is built': sell.copyWith({ depositStage: 'preparing' }),
  };
}

function noticesOf(coin: CoinType): readonly RampNotice[] {
  // A failure type comes more than once where its argument matters: ServerFailure with 429 and
  // 502, and RampRequestFailure with four codes.
  const failures: readonly Failure[] = [
    new RampRequestFailure('', 'unsupported_asset'),
    new RampRequestFailure('', 'invalid_address'),
    new RampRequestFailure('', 'invalid_amount'),
    new RampRequestFailure('', 'invalid_request'),
    new RampOrderClosedFailure('', 'completed'),
    new RampDepositTimeoutFailure(),
    new RampDepositMismatchFailure('', 'address'),
    new RampOrderNotStoredFailure(),
    new RampDepositNotCoveredFailure(),
    new ServerFailure('', 429),
    new ServerFailure('', 502),
    new NativeFeeShortfallFailure('', nativeAsset(coin)),
  ];
  // Every notice gets the ticker as its value, whatever its kind; only failures are given the
  // third argument.
  const said = (serial: number, kind: RampNoticeKind, failure: Failure | null = null) =>
    new RampNotice({ kind, serial, failure, value: nativeAsset(coin).ticker });
  // Serials are used as React keys and have to be unique. The first three are fixed, so the
  // failures begin at 0 + 4 = 4, and the twelfth gets 11 + 4 = 15.
  return [
    said(1, 'buyPlaced'),
    said(2, 'depositSent'),
    said(3, 'depositUncertain'),
    ...failures.map((failure, index) => said(index + 4, 'failure', failure)),
  ];
}

function NoticeSample({ text }: { text: string }) {
  // The initializer runs on mounting and not on later renders, so the text isn't shown again and
  // the SnackBars object stays the same.
  const [snackBars] = useState(() => {
    const bars = new SnackBars();
    // The duration is 2147483647 ms, nearly 25 days. A larger delay overflows the 32-bit value
    // that setTimeout keeps and fires at once.
    bars.show(text, { durationMs: endless });
    return bars;
  });
  return (
    <div style={edge}>
      <SnackBarHost snackBars={snackBars} />
    </div>
  );
}
