/*
 * Builds the callbacks of the swap form and binds them to the bloc, the router and the clipboard.
 * Keys and pasted amounts go through useTypedAmount, which holds them back until the typing rests.
 * So what works with the amount, such as a flip, the maximum or the quotes sheet, has it flushed
 * first, while continuing drops it.
 */
import { keypadInputFrom } from '#/core/money/keypad_input';
import type { ScanResult } from '#/core/payment_links/scan_result';
import { SwapRoute } from '#/core/swaps/swap_route';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { slideUpStyle } from '#/toolkit/navigation/page_style';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { showSwapAssetPicker } from '../asset_picker/show_swap_asset_picker';
import { showSwapQuotesSheet } from '../quotes/show_swap_quotes_sheet';
import type { UnifiedSwapBloc } from '../unified_swap_bloc';
import {
  UnifiedSwapAssetSelected,
  UnifiedSwapDenominationChanged,
  type UnifiedSwapEvent,
  UnifiedSwapFlipped,
  UnifiedSwapMaxRequested,
  UnifiedSwapRateTypeChanged,
  UnifiedSwapReviewRequested,
} from '../unified_swap_event';
import { showSwapWalletPickerSheet } from '../wallets/show_swap_wallet_picker_sheet';
import { showSwapWalletSwitcher } from '../wallets/show_swap_wallet_switcher';
import { canSwitchWallet } from '../wallets/visible_wallets';
import { scanPage } from './scan_page';
import type { SwapFormParts } from './swap_form_view';
import { useTypedAmount } from './use_typed_amount';

/** Everything that the form does beyond showing the state. */
export function useSwapForm(swap: UnifiedSwapBloc): Omit<SwapFormParts, 'focus'> {
  const router = useRouter();
  const to = useBlocState(swap, ({ to }) => to);
  const add = (event: UnifiedSwapEvent) => swap.add(event);
  const amount = useTypedAmount(swap, add);
  /** For what goes on with the amount: it has to be the one that stands there. */
  const addAfterTyping = (event: UnifiedSwapEvent) => {
    // The order matters: the bloc has to get the typed amount before the event that builds on it.
    // With nothing pending, the flush adds no event.
    amount.flush();
    add(event);
  };
  const paidCoin = SwapRoute.walletCoinFor(to);
  const readClipboard = () => sl.get(deviceToken).clipboard.readText();

  return {
    typed: amount.typed,
    onKey: amount.press,
    onContinue() {
      // Dropped, not flushed: with 5 in the state and 51 typed, the form shows 5 again and 5 goes
      // to the review. It also stops the timer, which would otherwise change the amount after the
      // review was asked for.
      amount.drop();
      add(new UnifiedSwapReviewRequested());
    },
    legs: {
      async pickAsset(isFrom) {
        amount.flush();
        // Closing the picker without a choice adds no event, but the amount flushed before stays
        // handed over.
        const asset = await showSwapAssetPicker(router, swap, isFrom);
        if (asset) {
          add(new UnifiedSwapAssetSelected({ asset, isFrom }));
        }
      },
      flip: () => addAfterTyping(new UnifiedSwapFlipped()),
      max: () => addAfterTyping(new UnifiedSwapMaxRequested()),
      async pasteAmount() {
        // The decimals are read after the clipboard has answered, so they fit the unit that is
        // typed by then.
        const text = keypadInputFrom((await readClipboard()) ?? '', swap.state.typingDecimals);
        // The form can be gone by now. Its cleanup has run already, so a timer started here would
        // not be cancelled any more.
        if (text !== '' && !swap.isClosed) {
          amount.set(text);
        }
      },
      changeDenomination: (denomination) =>
        addAfterTyping(new UnifiedSwapDenominationChanged({ denomination })),
      changeSide: amount.changeSide,
      changeRateType: (rateType) => addAfterTyping(new UnifiedSwapRateTypeChanged({ rateType })),
      showQuotes() {
        amount.flush();
        void showSwapQuotesSheet(router, swap);
      },
    },
    recipients: {
      paste: readClipboard,
      choose: (coin) => showSwapWalletPickerSheet(router, swap, coin),
      async scan() {
        // A page left without a result and a result without an address both end as null.
        const result = await router.pushPage<ScanResult>('scanAddress', scanPage, slideUpStyle);
        return result?.address ?? null;
      },
    },
    onSwitchReceiver:
      paidCoin && canSwitchWallet(paidCoin)
        ? () =>
            void showSwapWalletSwitcher(router, swap, {
              coin: paidCoin,
              title: SwapFormMessages.receiveTo,
            })
        : undefined,
  };
}
