/*
 * Fixed package details, for code that needs a `PackageInfo` without a host to ask.
 */
import type { PackageInfo } from './package_info';

export const fakePackageInfo: PackageInfo = {
  appName: 'Rivevir Ovuvor',
  packageName: 'doz.iredarezavovi.ziv',
  version: '9.8.7',
  buildNumber: '65',
};
