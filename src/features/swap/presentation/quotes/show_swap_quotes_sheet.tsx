/*
 * Opens a sheet in which the quotes of a running swap can be compared. The sheet holds no copy of
 * them: it follows the bloc's state, and the user's choices go back to the bloc as events.
 * Choosing a provider also closes the sheet, whereas changing the kind of rate leaves it open for
 * the quotes that follow.
 */
import { SendSheetShell } from '#/design_system/payment/send_sheet_shell';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import type { Router } from '#/toolkit/navigation/router';
import { useCloseWith } from '#/toolkit/navigation/use_close_with';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { showSwapRateTypeInfo } from '../rate/show_swap_rate_type_info';
import type { UnifiedSwapBloc } from '../unified_swap_bloc';
import { UnifiedSwapProviderSelected, UnifiedSwapRateTypeChanged } from '../unified_swap_event';
import { SwapQuotes } from './swap_quotes';

/** Lets the user compare providers. What arrives while it is open appears in it. */
export function showSwapQuotesSheet(router: Router, swap: UnifiedSwapBloc): Promise<null> {
  return showSheet<null>(router, () => <SwapQuotesSheet swap={swap} />, {
    label: SwapFormMessages.compareQuotes,
    transparent: true,
    maxHeight: 0.85,
  });
}

/**
 * Gets its route from the hooks, so it has to be rendered inside the sheet that showSheet opens.
 */
function SwapQuotesSheet({ swap }: { swap: UnifiedSwapBloc }) {
  const router = useRouter();
  const route = useRoute();
  useCloseWith(swap);
  // Takes the whole state, because the list and the notes below it read many of its fields.
  const state = useBlocState(swap, (state) => state);
  return (
    <SendSheetShell title={SwapFormMessages.compareQuotes}>
      <SwapQuotes
        state={state}
        onSelected={(providerId) => {
          // The event goes to the bloc first and the sheet closes after it, without waiting for
          // the new state.
          swap.add(new UnifiedSwapProviderSelected({ providerId }));
          route.close();
        }}
        onRateTypeChanged={(rateType) => swap.add(new UnifiedSwapRateTypeChanged({ rateType }))}
        onRateInfo={() => void showSwapRateTypeInfo(router)}
      />
    </SendSheetShell>
  );
}
