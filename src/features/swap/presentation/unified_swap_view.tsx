/*
 * Picks the screen of a swap by the state's status and puts a matching header on it. The state
 * comes in from above and nothing is kept here: taps go out as events through add, or through
 * onLeave and onOpenHistory where they lead off the screen. The form, the payer and the tabs are
 * made by the caller and only placed here. The header depends on the same status, so a new status
 * needs a place in both.
 */
import type { ReactNode } from 'react';
import { UnexpectedFailure } from '#/core/error/failures';
import { HeaderCircleButton } from '#/design_system/controls/header_circle_button';
import { HistoryIcon } from '#/design_system/icons/icons';
import { PushScreenHeader } from '#/design_system/surfaces/push_screen_header';
import { ZareriBackground } from '#/design_system/surfaces/zareri_background';
import { ErrorView } from '#/design_system/views/error_view';
import { LoadingView } from '#/design_system/views/loading_view';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import { SwapOrderMessages } from '#/l10n/swap_order_messages';
import { SwapReviewMessages } from '#/l10n/swap_review_messages';
import { SwapDepositView } from './deposit/swap_deposit_view';
import { SwapReviewView } from './review/swap_review_view';
import type { SwapScreenProps } from './swap_screen_props';
import {
  UnifiedSwapCancelled,
  UnifiedSwapDepositAmountAccepted,
  UnifiedSwapDepositRetried,
  UnifiedSwapEditRequested,
  UnifiedSwapReset,
  UnifiedSwapStarted,
  UnifiedSwapStatusRefreshed,
} from './unified_swap_event';
import styles from './unified_swap_view.module.css';

interface UnifiedSwapViewProps extends SwapScreenProps {
  readonly form: ReactNode;
  /** Who pays, below the form's title. */
  readonly payer: ReactNode;
  /**
   * Shown above the form and while it loads, but not from the review on.
   */
  readonly tabs?: ReactNode;
  readonly onOpenHistory: () => void;
  /**
   * Serves both the header's way back and "done" in the deposit view.
   */
  readonly onLeave: () => void;
}

/** The screen for each step of a swap. */
export function UnifiedSwapView(screen: UnifiedSwapViewProps) {
  return <ZareriBackground>{screenOf(screen)}</ZareriBackground>;
}

function screenOf(screen: UnifiedSwapViewProps): ReactNode {
  const { add, form, onLeave, state, tabs } = screen;
  // Made once for all branches: the review and deposit views are handed it, the other pages place
  // it themselves.
  const header = <Header {...screen} />;
  switch (state.status) {
    // Both share one view in the same place, so React keeps it mounted when the user confirms.
    case 'review':
    case 'confirming':
      return <SwapReviewView state={state} add={add} header={header} />;
    // From the creation of the order to its end the view stays the same one, and whatever it holds
    // survives each change of status.
    case 'creating':
    case 'depositing':
    case 'depositFailed':
    case 'monitoring':
    case 'completed':
      return (
        <SwapDepositView
          state={state}
          header={header}
          actions={{
            refresh: () => add(new UnifiedSwapStatusRefreshed()),
            retry: () => add(new UnifiedSwapDepositRetried()),
            acceptAmount: (amount) => add(new UnifiedSwapDepositAmountAccepted({ amount })),
            // Starts over within this screen, unlike "done", which leaves it.
            newSwap: () => add(new UnifiedSwapReset()),
            cancel: () => add(new UnifiedSwapCancelled()),
            done: onLeave,
          }}
        />
      );
    case 'form':
      return (
        <main className={styles.page}>
          {header}
          {tabs}
          {form}
        </main>
      );
    // These share a page with the form's header and tabs, so the frame stays in place when the
    // form arrives. A failure without details is shown as an unexpected one, and trying again
    // sends the event that starts the screen.
    case 'initial':
    case 'loading':
    case 'loadFailure':
      return (
        <main className={styles.page}>
          {header}
          {tabs}
          <div className={styles.content}>
            {state.status === 'loadFailure' ? (
              <ErrorView.fromFailure
                title={SwapFormMessages.loadFailure}
                failure={state.failure ?? new UnexpectedFailure('unknown')}
                onRetry={() => add(new UnifiedSwapStarted())}
              />
            ) : (
              <LoadingView />
            )}
          </div>
        </main>
      );
  }
}

/** While money is on its way, nothing in it leads away. */
function Header({ state, add, payer, onOpenHistory, onLeave }: UnifiedSwapViewProps) {
  const { isUnderWay, status } = state;
  // Going back from the review is an event that reopens the form, not a way off the screen. While
  // confirming there is no handler, and with it no back button.
  if (status === 'review' || status === 'confirming') {
    return (
      <PushScreenHeader
        title={SwapReviewMessages.reviewTitle}
        onBack={isUnderWay ? undefined : () => add(new UnifiedSwapEditRequested())}
      />
    );
  }
  // While the page loads too, because the title stands higher with it.
  const hasPayer = status === 'form' || status === 'initial' || status === 'loading';
  // The payer is inert until the form is there: it already takes up its space, but can't be tapped
  // or focused. After a failed load it is left out.
  return (
    <PushScreenHeader
      title={SwapFormMessages.title}
      below={
        hasPayer && (
          <div className={styles.payer} inert={status !== 'form'}>
            {payer}
          </div>
        )
      }
      onBack={isUnderWay ? undefined : onLeave}
      trailing={
        !isUnderWay && (
          <HeaderCircleButton
            semanticLabel={SwapOrderMessages.historyTitle}
            viewKey="swap_history_open"
            onTap={onOpenHistory}
          >
            <HistoryIcon size={20} className={styles.history} />
          </HeaderCircleButton>
        )
      }
    />
  );
}
