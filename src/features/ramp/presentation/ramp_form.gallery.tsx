/*
 * Shows the ramp form in prepared states, each on a sample phone whose keypad changes the amount.
 * formsOf builds the states from one purchase and one sale, and FormSample lays the typed text
 * over its own, so typing in one sample leaves the others alone.
 */
import { useState } from 'react';
import type { CoinType } from '#/core/coins/coin_type';
import { applyKeypadKey } from '#/core/money/keypad_input';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { RampPhone } from '../testing/ramp_phone';
import { sampleRampConfig, sampleRampOrder, sampleRampState, tradedCoin } from '../testing/sample_ramp';
import type { RampState } from './state/ramp_state';

/** Of all phones in use. */
const lowest = 640;

/** The keypad works. */
export default function RampForm({ coin: phoneCoin }: GalleryPageProps) {
  const coin = tradedCoin(phoneCoin);
  return (
    <Samples>
      {Object.entries(formsOf(coin)).map(([title, state]) => (
        <FormSample key={title} title={title} sample={state} />
      ))}
    </Samples>
  );
}

function formsOf(coin: CoinType): Record<string, RampState> {
  const buy = sampleRampState(coin, { amountText: '250' });
  const sell = sampleRampState(coin, { flow: 'sell', amountText: '0.5' });
  const order = sampleRampOrder(coin);
  // Date.UTC counts months from 0, so 11 is December.
  const newPrice = sampleRampOrder(coin, {
    state: 'requoteRequired',
    fiatAmount: '1250.5',
    quoteExpiresAt: Date.UTC(2026, 11, 31, 15, 22),
  });
  // The names are both titles and React keys and have to differ. Each copy keeps what it doesn't
  // override: the purchase whose page opens still has the amount '250'.
  return {
    'Buy in dollars': buy,
    'Buy, nothing typed': buy.copyWith({ amountText: '', orders: [order] }),
    'Buy in francs, too little': buy.copyWith({ config: sampleRampConfig({ fiat: 'chf' }), amountText: '5' }),
    'Buy in yen, too much': buy.copyWith({
      config: sampleRampConfig({ fiat: 'jpy' }),
      amountText: '1234567890123456',
    }),
    'Buy, MoonPay’s page opens': buy.copyWith({ opening: true }),
    Sell: sell,
    'Sell, more than there is': sell.copyWith({ amountText: '1234.56' }),
    'Sell, a sale waits for its coins': sell.copyWith({ orders: [order] }),
    'Sell, a new price in francs': sell.copyWith({ orders: [newPrice.copyWith({ fiat: 'chf' })] }),
  };
}

function FormSample({ title, sample }: { title: string; sample: RampState }) {
  // Only the first render takes the sample's amount; afterwards the typed text lives here.
  const [amountText, setAmountText] = useState(sample.amountText);
  // Made anew from the sample on each render, so the amountDecimals used in onKey is that of the
  // state on show.
  const state = sample.copyWith({ amountText });
  return (
    <Sample title={title}>
      <RampPhone
        state={state}
        height={lowest}
        onKey={(key) => setAmountText(applyKeypadKey(amountText, key, state.amountDecimals))}
      />
    </Sample>
  );
}
