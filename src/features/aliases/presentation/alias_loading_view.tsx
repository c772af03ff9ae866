import { ProgressCircle } from '#/design_system/views/progress_circle';
import styles from './alias_loading_view.module.css';

export function AliasLoadingView() {
  return (
    <div className={styles.view}>
      <ProgressCircle />
    </div>
  );
}
