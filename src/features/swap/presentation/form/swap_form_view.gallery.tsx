/*
 * Draws the swap form in many states, one below the other, for the gallery. `SwapForm` derives the
 * states from a sample swap of the chosen coin, and `FormSample` puts each into the full swap view
 * inside a frame of a phone's size. Only the keypad does something: it changes a text held by the
 * sample, while the state given to the view stays as it is. All other actions do nothing.
 */
import { useState } from 'react';
import { CoinType } from '#/core/coins/coin_type';
import { applyKeypadKey } from '#/core/money/keypad_input';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import { SyncingSyncStatus } from '#/core/wallet/sync_status';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { initSampleWallet } from '#/features/send/testing/init_sample_wallet';
import { longestAsset, sampleOutsideSwap, sampleSwapOf } from '../../testing/sample_swaps';
import type { UnifiedSwapState } from '../unified_swap_state';
import { UnifiedSwapView } from '../unified_swap_view';
import { SwapSourceWalletRow } from '../wallets/swap_source_wallet_row';
import { type SwapFormParts, SwapFormView } from './swap_form_view';

// Runs once when the module is loaded, thus before any sample is drawn.
initSampleWallet('Everyday wallet');

const nothing = () => {};
/**
 * Pasting, scanning and choosing all end without an address.
 */
const noAddress = async () => null;
/** The lowest in use. */
const phone = { position: 'relative', height: 640, margin: '0 -20px', container: 'screen / size' } as const;
/**
 * A plain block in the place of the system's keyboard. It is pinned to the bottom of the frame,
 * which has to be positioned for that, and its height is also handed to the styles.
 */
const keyboard = { position: 'absolute', inset: 'auto 0 0', height: 260, background: '#26282f' } as const;

const legs: SwapFormParts['legs'] = {
  pickAsset: nothing,
  flip: nothing,
  max: nothing,
  pasteAmount: nothing,
  changeDenomination: nothing,
  changeSide: nothing,
  changeRateType: nothing,
  showQuotes: nothing,
};

/** The keypad works. */
export default function SwapForm({ coin }: GalleryPageProps) {
  const form = sampleSwapOf(coin);
  // Falls back to the sample's own target, so that an unknown key still gives a form that can be
  // drawn.
  const known = (key: string) => CuratedSwapAssets.byKey(key) ?? form.to;
  // Amounts follow the coin's decimals, so they look alike for each coin. With 12 decimals, the
  // deposit fee of 10 to the power of 13 is 10 coins, the minimum of 10 to the power of 18 is a
  // million coins, and the longest amount keeps 12 digits behind its point. The titles also serve
  // as React keys and have to differ.
  const samples: Record<string, UnifiedSwapState> = {
    'Filled in': form,
    Empty: form.copyWith({ amountText: '', quotes: [], quotedAmount: null, destinationAddress: '' }),
    'Quotes on their way': form.copyWith({ quotes: [], quoting: true }),
    'In dollars, with fees': sampleSwapOf(coin, {
      amountDenomination: 'fiat',
      amountText: '1250.5',
      terms: { bridgeFeeShare: 0.015, depositFee: 10n ** BigInt(coin.decimals + 1) },
    }),
    'The longest amounts and names': sampleSwapOf(coin, {
      to: longestAsset,
      amountText: `1234567890123456.${'123456789012345678'.slice(0, coin.decimals)}`,
      destinationAddressOk: false,
    }),
    'Below the minimum, with a memo': sampleSwapOf(coin, {
      to: known('TON:TON'),
      terms: { min: 10n ** BigInt(coin.decimals + 6) },
      catalogue: [known('TON:TON').copyWith({ network: 'ETH' })],
    }),
    'Nobody offers it': form.copyWith({
      quotes: [],
      quoteError:
        'The provider refuses this amount: it is outside of the range that its partner currently accepts for this pair. Try again with a smaller amount, or in a few minutes.',
    }),
    'Catching up': form.copyWith({ syncStatus: new SyncingSyncStatus({ current: 1, target: 2 }) }),
    'Paid from outside': sampleOutsideSwap(coin),
    'Paid from outside, the received amount is typed': sampleOutsideSwap(coin, {
      from: coin === CoinType.tron ? form.to : known('USDT:TRX'),
      amountSide: 'receive',
      rateType: 'fixed',
      terms: { amountFrom: 98_765_432_100n, rateType: 'fixed', requiresRefundAddress: true },
    }),
  };
  // The samples appear in the order in which they are written above. Typing an address stands
  // apart, because it differs by a property of the sample and not by the swap's state.
  return (
    <Samples>
      {Object.entries(samples).map(([title, state]) => (
        <FormSample key={title} title={title} form={state} />
      ))}
      <FormSample title="Typing an address" form={form} isTyping />
    </Samples>
  );
}

interface FormSampleProps {
  readonly title: string;
  readonly form: UnifiedSwapState;
  /**
   * Left out, no keyboard is drawn and its height is zero.
   */
  readonly isTyping?: boolean;
}

function FormSample({ title, form, isTyping = false }: FormSampleProps) {
  // Begins with the state's amount and then goes its own way: keys change this text only, within
  // the decimals that the state allows for typing.
  const [typed, setTyped] = useState(form.amountText);
  // The frame is a size container named 'screen', so container queries measure it and not the
  // browser's window. The keyboard's height carries its unit, since React adds no "px" to custom
  // properties.
  return (
    <Sample title={title}>
      <div style={{ ...phone, '--keyboard-height': isTyping ? `${keyboard.height}px` : 0 }}>
        <UnifiedSwapView
          state={form}
          add={nothing}
          payer={
            <SwapSourceWalletRow
              name={form.isPaidFromOutside ? 'External wallet' : 'Everyday wallet with a long name'}
              onSwitch={nothing}
            />
          }
          form={
            <SwapFormView
              state={form}
              add={nothing}
              focus={{ isTyping, handlers: {} }}
              typed={typed}
              legs={legs}
              recipients={{ paste: noAddress, scan: noAddress, choose: noAddress }}
              onSwitchReceiver={nothing}
              onKey={(key) => setTyped(applyKeypadKey(typed, key, form.typingDecimals))}
              onContinue={nothing}
            />
          }
          onOpenHistory={nothing}
          onLeave={nothing}
        />
        {isTyping && <div style={keyboard} />}
      </div>
    </Sample>
  );
}
