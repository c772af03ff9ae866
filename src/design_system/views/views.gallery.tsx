/*
 * Shows the views of this folder as titled samples on one gallery page, with fixed texts in place
 * of loaded data. Views that need a parent of a certain size, or that cover one, stand in a
 * `Screen`; the smaller ones stand in their sample directly.
 */
import type { ReactNode } from 'react';
import { Sample, Samples } from '../gallery/samples';
import { HistoryIcon } from '../icons/icons';
import { EmptyView } from './empty_view';
import { ErrorView } from './error_view';
import { LoadingView } from './loading_view';
import { NoWalletSelectedView } from './no_wallet_selected_view';
import { PlainPage } from './plain_page';
import { ProgressCircle } from './progress_circle';
import { StartupSplash } from './startup_splash';
import { SwitchingOverlay } from './switching_overlay';

/**
 * Does nothing, but enables the buttons it is given to. The second error sample leaves `onRetry`
 * out and so shows the disabled button.
 */
const press = () => {};

/**
 * The relative position makes the box the frame for children placed absolutely. It also limits
 * what an overlay covers: `useCovering` makes the overlay's siblings inert, so in the last sample
 * only the plain page is out of reach and the rest of the gallery stays usable.
 */
function Screen({ children }: { children: ReactNode }) {
  return (
    <div style={{ position: 'relative', height: 260, outline: '1px dashed var(--line)' }}>{children}</div>
  );
}

export default function Views() {
  return (
    <Samples>
      <Sample title="Progress circle">
        <ProgressCircle />
      </Sample>
      <Sample title="Loading, compact">
        <LoadingView compact />
      </Sample>
      <Sample title="Loading">
        <Screen>
          <LoadingView />
        </Screen>
      </Sample>
      <Sample title="Error">
        <ErrorView
          title="Couldn't load your activity"
          message="No connection. Check your internet and try again."
          onRetry={press}
        />
      </Sample>
      <Sample title="Error that can't be mended now">
        <ErrorView title="Couldn't load the fees" message="The server returned an error." />
      </Sample>
      <Sample title="Nothing to show">
        <EmptyView
          title="No activity yet"
          icon={HistoryIcon}
          message="What you send and receive will stand here."
          actionLabel="Receive"
          onAction={press}
        />
      </Sample>
      <Sample title="No wallet selected">
        <Screen>
          <NoWalletSelectedView />
        </Screen>
      </Sample>
      <Sample title="Splash">
        <Screen>
          <StartupSplash />
        </Screen>
      </Sample>
      <Sample title="Switching overlay">
        <Screen>
          <PlainPage title="A page below" />
          <SwitchingOverlay message="Opening wallet…" />
        </Screen>
      </Sample>
    </Samples>
  );
}
