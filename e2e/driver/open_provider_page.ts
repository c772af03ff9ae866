import type { Browser, Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect } from 'vitest';
import type { ProviderBinding, ProviderTab } from '#/features/dapps/frame/provider_tab';
import { FakeClock } from '#/platform/clock/fake_clock';
import { launchBrowser } from './browser';

interface ProviderPageOptions {
  readonly newTab: (parts: ProviderBinding) => ProviderTab;
  /** "ethProviderRequest" */
  readonly handler: string;
  /** "__twEthEmit" */
  readonly emitter: string;
  /** Runs in the page right behind the provider's own script. */
  readonly script: string;
}

type Answer = { readonly result?: unknown } | { readonly error: unknown } | string | Error;

/** A page with a provider's script, in the place of a tab of the app's browser. The test is the wallet. */
export function openProviderPage({ emitter, handler, newTab, script }: ProviderPageOptions) {
  let browser: Browser;
  let page: Page;
  const world = {
    /** What reached the wallet. */
    requests: [] as { readonly method: string; readonly params: unknown }[],
    /** What it answers, by the method; a text goes out as it stands there. */
    answers: {} as Record<string, Answer>,
    inPage: (code: string): Promise<unknown> => page.evaluate(code),
    emit: (event: string, payload: unknown, token = 'token'): Promise<unknown> =>
      page.evaluate(`${emitter}('${token}', ${JSON.stringify(JSON.stringify({ event, payload }))})`),
  };
  beforeAll(async () => {
    browser = await launchBrowser();
  });
  afterAll(() => browser.close());

  beforeEach(async () => {
    world.requests.length = 0;
    world.answers = {};
    const { userScripts } = newTab({
      bridge: {
        attachTab: () => {},
        detachTab: () => {},
        syncDocument: async () => {},
        handleRequest: async () => '',
      },
      clock: new FakeClock(),
      identity: { name: 'Wallet', rdns: 'example.wallet', icon: 'data:,' },
      tab: { id: 'tab', bridgeToken: 'token' },
    });
    const own = userScripts.join('\n');
    page = await browser.newPage();
    await page.exposeFunction('callWallet', (name: string, token: string, payload?: string) => {
      expect([name, token]).toEqual([handler, 'token']);
      if (payload === undefined) {
        return 'null';
      }
      const { method, params } = JSON.parse(payload);
      world.requests.push({ method, params });
      const answer = world.answers[method] ?? { result: null };
      if (answer instanceof Error) {
        throw answer;
      }
      return typeof answer === 'string' ? answer : JSON.stringify(answer);
    });
    // Twice, as when a host injects it again.
    await page.addInitScript(
      `((callHandler) => { ${own}\n${own} })((...values) => callWallet(...values));\n${script}`,
    );
    await page.goto('data:text/html,<title>Shop</title>');
    return () => page.close();
  });
  return world;
}
