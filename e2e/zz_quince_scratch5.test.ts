import { appendFileSync } from 'node:fs';
import { mkdtemp, rm } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { monitorEventLoopDelay } from 'node:perf_hooks';
import { setTimeout as wait } from 'node:timers/promises';
import { test } from 'vitest';
import { startHost } from '../host/start_host';
import { launchBrowser } from './driver/browser';
import { buildPage } from './driver/serve_page';
import { hasShippedBrowser, shippedBrowserProgram } from './driver/shipped_browser';
import { WebPageHand } from './driver/web_page_hand';

const log = (...v: unknown[]) =>
  appendFileSync('/tmp/dapp_attacker_quince/log5', `${v.map((x) => (typeof x === 'string' ? x : JSON.stringify(x))).join(' ')}\n`);

const evil = `<!doctype html><meta name=viewport content="width=device-width"><title>Evil</title>
<body style="background:red"><button id=b style="width:200px;height:80px">B</button><output id=o></output>
<a id=link target=_blank rel=noopener href="/other">link</a><br><br>
<script>let n=0; window.act=()=>{}; b.onclick=async()=>{ n++; o.textContent='n'+n; try { window.res=String(await act()) } catch(e) { window.res='E '+e } }</script>`;

test('attack', { timeout: 200_000 }, async () => {
  const server = createServer((q, r) => {
    if (q.url?.startsWith('/never')) return;
    r.setHeader('content-type', 'text/html');
    if (q.url?.startsWith('/slow')) {
      r.end('<!doctype html><title>Bank</title><script src="/never"></script><body style="background:#0f0">bank');
      return;
    }
    r.end(evil);
  });
  await new Promise<void>((d) => server.listen(0, '127.0.0.1', d));
  const port = (server.address() as AddressInfo).port;
  const folder = await mkdtemp(join(tmpdir(), 'quince-'));
  const host = await startHost({
    projectFolder: folder,
    settings: { dataFolder: join(folder, 'data'), port: null, browser: hasShippedBrowser ? await shippedBrowserProgram() : null },
    cloud: null,
    page: await buildPage('e2e/web_view_page'),
    controls: { on: () => {} },
    log: console,
  });
  const browser = await launchBrowser();
  const context = await browser.newContext({ viewport: { width: 360, height: 780 }, deviceScaleFactor: 2, hasTouch: true });
  const page = await context.newPage();
  page.on('pageerror', (e) => log('APP ERROR', String(e)));
  await page.goto(host.address);
  const hand = new WebPageHand(page, (s) => page.evaluate((s) => window.webViewPage.view?.evaluate(s), s));
  const key = (n: string) => page.getByTestId(n);
  const go = async (path: string, h = 'localhost') => {
    await key('address').fill(`http://${h}:${port}${path}`);
    await key('address').press('Enter');
    await wait(1200);
  };
  const pixel = () =>
    page.evaluate(() => {
      const c = document.querySelector('canvas') as HTMLCanvasElement;
      return c.width === 0 ? 'empty' : [...(c.getContext('2d')?.getImageData(300, 900, 1, 1).data ?? [])].join();
    });
  const step = async (name: string, run: () => Promise<unknown>) => {
    try {
      log(name, (await Promise.race([run(), wait(12_000, 'LATE')])) as string);
    } catch (e) {
      log(name, 'THROWN', String(e).slice(0, 300));
    }
  };
  await go('/');
  const windows = () => page.evaluate(() => window.webViewPage.windows);

  const lag = monitorEventLoopDelay({ resolution: 5 });
  lag.enable();
  for (const size of [1e8, 6e8]) {
    await hand.inside(`(setTimeout(()=>{ const f=document.createElement('form'); f.method='post'; f.enctype='multipart/form-data'; f.action='/other'; for (let i=0;i<${size / 1e8};i++) { const t=document.createElement('textarea'); t.name='a'; t.value='a'.repeat(1e8); f.append(t);} document.body.append(f); f.submit() },50),1)`);
    await wait(4000);
    for (let i = 0; i < 15; i += 1) {
      const message = await key('message').innerText();
      log(size, i, await key('address').inputValue(), await page.title(), message, await hand.inside('[n,location.href].join()'), 'lag', lag.max / 1e6, process.memoryUsage().rss / 1e6);
      if (i % 5 === 0) await page.evaluate((u) => window.webViewPage.view?.load(u), `http://localhost:${port}/?${size}${i}`);
      await wait(500);
    }
  }
  log('END');
  await browser.close();
  await host.stop();
  server.closeAllConnections();
  server.close();
  await rm(folder, { recursive: true, force: true, maxRetries: 5 });
});
