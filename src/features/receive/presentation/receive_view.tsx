/*
 * Draws the frame of the receive screen and lets the state decide what stands in it: the body, an
 * error with a retry, or a loading view. It keeps nothing itself. Changes go out through the
 * actions, and the caller passes a new state back in.
 */
import type { ComponentType } from 'react';
import { UnexpectedFailure } from '#/core/error/failures';
import { PushScreenHeader } from '#/design_system/surfaces/push_screen_header';
import { ZareriBackground } from '#/design_system/surfaces/zareri_background';
import { ErrorView } from '#/design_system/views/error_view';
import { LoadingView } from '#/design_system/views/loading_view';
import { ReceiveMessages } from '#/l10n/receive_messages';
import type { ReceiveActions } from './receive_actions';
import { ReceiveBody } from './receive_body';
import type { ReceiveState } from './receive_state';
import styles from './receive_view.module.css';

interface ReceiveViewProps {
  readonly state: ReceiveState;
  /** "@alice", or null when the wallet has no alias. */
  readonly aliasHandle: string | null;
  readonly actions: ReceiveActions;
  /** Left out: there is no page to go back to. */
  readonly onBack?: () => void;
  /** Takes the place of the address. */
  readonly DepositSection?: ComponentType<{ readonly address: string }>;
}

export function ReceiveView({ state, aliasHandle, actions, onBack, DepositSection }: ReceiveViewProps) {
  const { status, address, failure } = state;
  // The null check narrows the address to a string for ReceiveBody. A loaded state without an
  // address falls through to the loading view, as does any status other than loaded and error. An
  // error without a failure is shown as an UnexpectedFailure.
  return (
    <ZareriBackground>
      <main className={styles.page}>
        <PushScreenHeader title={ReceiveMessages.title} onBack={onBack} />
        {status === 'loaded' && address !== null ? (
          <ReceiveBody
            state={state}
            address={address}
            aliasHandle={aliasHandle}
            actions={actions}
            DepositSection={DepositSection}
          />
        ) : status === 'error' ? (
          <ErrorView.fromFailure
            title={ReceiveMessages.errorTitle}
            failure={failure ?? new UnexpectedFailure('unknown')}
            onRetry={actions.retry}
          />
        ) : (
          <LoadingView />
        )}
      </main>
    </ZareriBackground>
  );
}
