/*
 * Shows a spinner and a status region that is there from the start, so a late notice can be
 * announced.
 */
import { ProgressCircle } from '#/design_system/views/progress_circle';
import styles from './alias_loading_view.module.css';
import { SlowNetworkNotice } from './slow_network_notice';

export function AliasLoadingView() {
  return (
    <div className={styles.view}>
      <ProgressCircle />
      <div role="status">
        <SlowNetworkNotice />
      </div>
    </div>
  );
}
