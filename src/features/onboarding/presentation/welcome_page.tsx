/*
 * Shows the app's logo, name and version, the latter two read from the package info of the device
 * registered in the locator.
 */
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import styles from './welcome_page.module.css';

export function WelcomePage() {
  const { appName, version } = sl.get(deviceToken).packageInfo;
  return (
    <main className={styles.page}>
      <img className={styles.logo} src="/icons/app_logo.svg" alt="" />
      <h1 className={styles.name}>{appName}</h1>
      <p className={styles.version}>Version {version}</p>
    </main>
  );
}
