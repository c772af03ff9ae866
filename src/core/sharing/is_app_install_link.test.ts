/*
 * Checks that leading blanks and capitals don't hide an install scheme, which counts only where
 * the link begins.
 */
import { expect, test } from 'vitest';
import { isAppInstallLink } from './is_app_install_link';

test.each([
  ['  ITMS-Services://?action=download-manifest', true],
  ['itms-apps://apps.example', false],
  ['https://apps.example/itms-services:', false],
])('"%s" installs an app: %s', (uri, installs) => {
  expect(isAppInstallLink(uri)).toBe(installs);
});
