import type { ReactNode } from 'react';
import { UnexpectedFailure } from '#/core/error/failures';
import { PushScreenHeader } from '#/design_system/surfaces/push_screen_header';
import { ZareriBackground } from '#/design_system/surfaces/zareri_background';
import { coinLogo } from '#/design_system/theme/coin_pictures';
import { ErrorView } from '#/design_system/views/error_view';
import { LoadingView } from '#/design_system/views/loading_view';
import { WalletSyncingOverlay } from '#/design_system/views/wallet_syncing_overlay';
import { SendMessages } from '#/l10n/send_messages';
import { SendKeypadForm, type SendKeypadFormProps } from './form/send_keypad_form';
import { SendReviewView } from './review/send_review_view';
import { SendStarted } from './send_event';
import type { SendScreenProps } from './send_screen_props';
import styles from './send_view.module.css';
import { SendSuccessView } from './success/send_success_view';

/** What the form needs besides. */
type FormTools = Pick<SendKeypadFormProps, 'privatePay' | 'scan' | 'sheets'>;

/** The screen for each step of a payment. Each one keeps clear of the screen's edges by itself. */
export function SendView({ privatePay, scan, sheets, ...screen }: SendScreenProps & FormTools) {
  return <ZareriBackground>{screenOf(screen, { privatePay, scan, sheets })}</ZareriBackground>;
}

function screenOf(screen: SendScreenProps, tools: FormTools): ReactNode {
  const { add, onLeave, state } = screen;
  switch (state.status) {
    case 'review':
    case 'submitting':
      return <SendReviewView {...screen} />;
    case 'success':
      return <SendSuccessView {...screen} />;
  }
  if (state.shouldGateOnSync) {
    return <SyncGate {...screen} />;
  }
  switch (state.status) {
    case 'form':
    case 'validating':
      return <SendKeypadForm {...screen} {...tools} />;
    case 'initial':
    case 'loadingBalances':
      return (
        <Frame onBack={onLeave}>
          <LoadingView />
        </Frame>
      );
    case 'loadFailure':
      return (
        <Frame onBack={onLeave}>
          <ErrorView.fromFailure
            title={SendMessages.loadFailure}
            failure={state.failure ?? new UnexpectedFailure('unknown')}
            onRetry={() => add(new SendStarted())}
          />
        </Frame>
      );
  }
}

interface SyncGateProps extends Pick<SendScreenProps, 'state' | 'onLeave'> {
  readonly title?: string;
}

/** Before the wallet's first sync nobody knows what there is to send. */
export function SyncGate({ state, title, onLeave }: SyncGateProps) {
  const { coin, syncStatus } = state;
  return (
    <Frame title={title} onBack={onLeave}>
      <WalletSyncingOverlay
        logoAsset={coinLogo(coin)}
        networkName={coin.displayName}
        message={SendMessages.syncing}
        syncStatus={syncStatus}
      />
    </Frame>
  );
}

interface FrameProps {
  readonly title?: string;
  readonly onBack?: () => void;
  readonly children: ReactNode;
}

function Frame({ title = SendMessages.send, onBack, children }: FrameProps) {
  return (
    <main className={styles.page}>
      <PushScreenHeader title={title} onBack={onBack} />
      <div className={styles.content}>{children}</div>
    </main>
  );
}
