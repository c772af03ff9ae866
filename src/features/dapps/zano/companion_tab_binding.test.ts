// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { FakeClock } from '#/platform/clock/fake_clock';
import { FakeWebView } from '#/platform/web_views/fake_web_views';
import { CompanionTabBinding } from './companion_tab_binding';

const url = 'https://shop.example/';

test("the wallet hears only the tab's own page, and who it is from the browser", async () => {
  const heard: unknown[] = [];
  const binding = new CompanionTabBinding({
    bridge: {
      handleRequest: async (tab, { origin }, payload) => {
        heard.push([tab.id, origin, payload]);
        return 'an answer';
      },
    },
    clock: new FakeClock(),
    tabId: 'tab',
    bridgeToken: 'token',
  });
  const view = new FakeWebView({ url, onState: () => {} });
  binding.attach(view);
  // Calls as a page would, from the main frame unless told otherwise.
  const call = (values: readonly unknown[], isMainFrame = true) =>
    view.call('zanoCompanionRequest', values, { isMainFrame });

  expect(await call(['token', '{}'])).toBe('an answer');
  // Each call breaks one condition of the binding: another token, a payload that is an object, no
  // payload, and a frame that is not the main one. All get the same text, so the answer doesn't
  // tell which condition failed.
  expect(
    await Promise.all([
      call(['guess', '{}']),
      call(['token', {}]),
      call(['token']),
      call(['token', '{}'], false),
    ]),
  ).toEqual(Array(4).fill('{"error":"Unauthorized request"}'));
  // Only the first call got through. Its origin has no trailing slash, unlike `url`, and was never
  // among the values that the call passed.
  expect(heard).toEqual([['tab', 'https://shop.example', '{}']]);
});
