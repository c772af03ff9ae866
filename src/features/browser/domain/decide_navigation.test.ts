/*
 * Puts each address to the navigation rule twice, once for the page itself and once for a frame
 * within it, and compares both answers.
 */
import { expect, test } from 'vitest';
import { decideNavigation } from './decide_navigation';

test.each([
  ['HTTPS://a.com', 'allow', 'allow'],
  ['about:blank', 'allow', 'allow'],
  ['mailto:a@b.com', 'launchExternal', 'block'],
  ['tel:+41443332211', 'launchExternal', 'block'],
  ['bank-app://confirm', 'launchExternal', 'block'],
  [' ITMS-services://?action=download', 'block', 'block'],
])('%s: in the page %s, in a frame within %s', (url, inPage, inFrame) => {
  expect([decideNavigation(url, true), decideNavigation(url, false)]).toEqual([inPage, inFrame]);
});
