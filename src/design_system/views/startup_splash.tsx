/*
 * Puts the app's logo and a progress circle on a glass scaffold. The logo's empty `alt` leaves the
 * circle as what a screen reader announces.
 */
import { GlassScaffold } from '../surfaces/glass_scaffold';
import { ProgressCircle } from './progress_circle';
import styles from './startup_splash.module.css';

/** Shows while the app decides where to begin. */
export function StartupSplash() {
  return (
    <GlassScaffold safeArea>
      <div className={styles.splash} data-key="startup_splash">
        <img className={styles.logo} src="/icons/app_logo.svg" alt="" />
        <ProgressCircle />
      </div>
    </GlassScaffold>
  );
}
