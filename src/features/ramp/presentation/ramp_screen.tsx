/*
 * Lays out the buy and sell page as a header, a slot for tabs and one body chosen from the state.
 * Nothing is remembered here: all that is shown comes from `state`, and what the user does leaves
 * through `add` or the callbacks. `Body` tests its cases from the top, and each early return lets
 * the next test rely on what has been ruled out.
 */
import type { ReactNode } from 'react';
import { CloudOffIcon, StorefrontIcon } from '#/design_system/icons/icons';
import { ZareriBackground } from '#/design_system/surfaces/zareri_background';
import { LoadingView } from '#/design_system/views/loading_view';
import { RampMessages } from '#/l10n/ramp_messages';
import { RampForm, type RampFormActions } from './form/ramp_form';
import { OrderBanner } from './parts/order_banner';
import { RampHeader } from './parts/ramp_header';
import { RampMessage } from './parts/ramp_message';
import styles from './ramp_screen.module.css';
import type { RampScreenProps } from './ramp_screen_props';
import { RampRetried } from './state/ramp_event';
import { rampFailureMessage } from './texts/ramp_failure_message';
import { rampUnavailableMessage } from './texts/ramp_unavailable_message';

interface RampScreenActions extends RampFormActions {
  /** Below the header, while no coins are on their way. */
  readonly tabs?: ReactNode;
  readonly onShowOrders: () => void;
  readonly onLeave: () => void;
}

/** Buying and selling, from the amount to MoonPay's page and back. */
export function RampScreen({ tabs, onShowOrders, onLeave, ...screen }: RampScreenProps & RampScreenActions) {
  const { depositStage, opening } = screen.state;
  return (
    <ZareriBackground>
      <main className={styles.page}>
        <RampHeader state={screen.state} onShowOrders={onShowOrders} onBack={onLeave} />
        {/* Their place stays, or the form would jump behind the sheet of a deposit. */}
        <div inert={opening} className={styles.tabs} data-hidden={depositStage !== 'none'}>
          {tabs}
        </div>
        <Body {...screen} />
      </main>
    </ZareriBackground>
  );
}

function Body(screen: RampScreenProps & RampFormActions) {
  const { state, add } = screen;
  const { coin, config, depositStage, flow, load, loadFailure, unavailable } = state;
  // Only these two stages take the place of the form. In 'ready' and 'sending' the form stays
  // mounted.
  if (depositStage === 'verifying' || depositStage === 'preparing') {
    return <RampMessage text={waits[depositStage]} />;
  }
  // No config counts as loading until a load has failed, so the very first render shows the
  // spinner too. A reload that still has the older config keeps the form.
  if (!config && load !== 'failure') {
    return (
      <div className={styles.content}>
        <LoadingView />
      </div>
    );
  }
  // Goes before the missing config: when both hold, the user reads this reason and gets no retry
  // button.
  if (unavailable) {
    return (
      <RampMessage icon={StorefrontIcon} text={rampUnavailableMessage(unavailable, flow)}>
        <OrderBanner state={state} add={add} />
      </RampMessage>
    );
  }
  // Reached only when a load failed and left no config. A failed reload with an older config goes
  // on to the form.
  if (!config) {
    return (
      <RampMessage
        icon={CloudOffIcon}
        text={loadFailure ? rampFailureMessage(loadFailure, coin) : RampMessages.unreachable}
      >
        <button
          type="button"
          className="text-button"
          data-key="ramp_retry"
          data-ripple
          onClick={() => add(new RampRetried())}
        >
          {RampMessages.tryAgain}
        </button>
      </RampMessage>
    );
  }
  return <RampForm {...screen} />;
}

const waits = {
  verifying: RampMessages.gettingDeposit,
  preparing: RampMessages.preparingDeposit,
};
