/*
 * Opens a card sheet about the locked balance and keeps it in step with the home's state. New
 * summaries flow from the state holder into the view while the sheet is open. Besides the button,
 * a summary that turns null and the end of the state holder close it too, and the returned promise
 * resolves after that.
 */
import { useEffect, useState } from 'react';
import type { LockedBalanceSummary } from '#/core/sync/locked_balance_summary';
import { showCardSheet } from '#/design_system/surfaces/card_sheet';
import { HomeMessages } from '#/l10n/home_messages';
import type { StateHolder } from '#/toolkit/bloc';
import type { Router } from '#/toolkit/navigation/router';
import { useCloseWith } from '#/toolkit/navigation/use_close_with';
import { useIsTopRoute, useRoute } from '#/toolkit/navigation/use_route';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { LockedBalanceView } from './locked_balance_view';

/**
 * All that the sheet needs of the state, so a holder of any state with this field will do.
 */
interface HomeState {
  readonly lockedBalance: LockedBalanceSummary | null;
}

interface LockedBalanceSheetProps<State extends HomeState> {
  readonly home: StateHolder<State>;
  readonly hideAmounts: boolean;
}

/** Opens the explanation of the lock below the total. It closes by itself when nothing is locked any more. */
export async function showLockedBalanceSheet<State extends HomeState>(
  router: Router,
  props: LockedBalanceSheetProps<State>,
): Promise<void> {
  await showCardSheet(router, HomeMessages.lockedWhyTitle, () => <LockedBalanceSheet {...props} />);
}

function LockedBalanceSheet<State extends HomeState>({ home, hideAmounts }: LockedBalanceSheetProps<State>) {
  const route = useRoute();
  const isTop = useIsTopRoute();
  const summary = useBlocState(home, ({ lockedBalance }) => lockedBalance);
  useCloseWith(home);

  const isOver = summary === null;
  // isTop is among the dependencies so that a close held back under another sheet happens once
  // this one is on top again.
  useEffect(() => {
    if (isOver && isTop) {
      route.close();
    }
  }, [isOver, isTop, route]);

  // While the sheet closes it shows what it showed last.
  const [shown, setShown] = useState(summary);
  // Set while rendering, so React renders again before anything older is painted. The comparison
  // keeps this from looping, and a null is passed over, which leaves the last summary in place.
  if (summary && summary !== shown) {
    setShown(summary);
  }
  return (
    shown && <LockedBalanceView summary={shown} hideAmounts={hideAmounts} onClose={() => route.close()} />
  );
}
