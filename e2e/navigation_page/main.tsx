/*
 * Sets up a small app on the navigation and overlay toolkit for tests to drive. One module-level
 * router holds a shell with three tabs and a few routes beside it. An overlay hands its value back
 * through route.close, which settles the promise that the call opening it is waiting on. Tests
 * reach the router, the snack bars and the overlays through window.actions and find elements by
 * their data-key. The router gets its first location before React renders.
 */
import { type ReactNode, useState } from 'react';
import { createRoot } from 'react-dom/client';
import '#/app.css';
import { slideUpStyle } from '#/toolkit/navigation/page_style';
import { RootView } from '#/toolkit/navigation/root_view';
import type { ShellFrame } from '#/toolkit/navigation/route_definition';
import { Router } from '#/toolkit/navigation/router';
import { usePopScope } from '#/toolkit/navigation/use_pop_scope';
import { useRoute } from '#/toolkit/navigation/use_route';
import { RouterContext, useRouter } from '#/toolkit/navigation/use_router';
import type { SheetOptions } from '#/toolkit/overlays/sheet_options';
import { showBlockingBarrier } from '#/toolkit/overlays/show_blocking_barrier';
import { showDialog } from '#/toolkit/overlays/show_dialog';
import { showMenu } from '#/toolkit/overlays/show_menu';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import { SnackBarHost } from '#/toolkit/overlays/snack_bar_host';
import { SnackBars } from '#/toolkit/overlays/snack_bars';
import './main.css';

/**
 * SnackBarHost and actions share this one object, so what a test does to it through window.actions
 * reaches the host on the page.
 */
const snackBars = new SnackBars();

/**
 * The back button is there only while the route can pop, so tests can tell from its absence that
 * there is nothing to go back to.
 */
function Page({ title, children }: { title: string; children?: ReactNode }) {
  const route = useRoute();
  return (
    <main className="page">
      <header>
        {route.canPop && (
          <button type="button" data-key="back" aria-label="Back" onClick={() => router.maybePop()}>
            ‹
          </button>
        )}
        <h1>{title}</h1>
      </header>
      {children}
    </main>
  );
}

/**
 * A tab passes its position to select, so the labels must stand in the order of the shell's
 * branches: tab_1 is Network, and the second branch is /network.
 */
function Tabs({ currentIndex, select, view }: ShellFrame) {
  return (
    <div className="shell">
      <div className="branches">{view}</div>
      <nav data-lower-bar>
        {['Home', 'Network', 'Browser'].map((label, index) => (
          <button
            key={label}
            type="button"
            data-key={`tab_${index}`}
            aria-pressed={index === currentIndex}
            onClick={() => select(index)}
          >
            {label}
          </button>
        ))}
      </nav>
    </div>
  );
}

function Home() {
  // Kept in the component, so the count starts from 0 again if the page is ever unmounted. That
  // makes it, like the text in the uncontrolled field, a sign of whether the page was kept.
  const [count, setCount] = useState(0);
  return (
    <Page title="Home">
      <input data-key="home_field" placeholder="Search" />
      <button type="button" data-key="count" onClick={() => setCount(count + 1)}>
        Count {count}
      </button>
      <button type="button" data-key="open_send" onClick={() => void router.push('/send')}>
        Send
      </button>
      <Choice label="Coin" />
      <List name="home" />
    </Page>
  );
}

function Choice({ label }: { label: string }) {
  const [coin, setCoin] = useState('Zano');
  // Waits until the menu is closed. Tapping a name closes the menu's route with that name, which
  // arrives here as picked.
  const choose = async (anchor: Element) => {
    const picked = await showMenu<string>(
      router,
      anchor,
      (route) =>
        ['Zano', 'Monero', 'Bitcoin', 'Ethereum'].map((name) => (
          <button key={name} type="button" role="menuitem" onClick={() => route.close(name)}>
            {name}
          </button>
        )),
      label,
    );
    // If the menu closes with null or undefined, the coin stays as it was.
    setCoin(picked ?? coin);
  };
  return (
    <button type="button" data-key="coin" onClick={(event) => void choose(event.currentTarget)}>
      {coin}
    </button>
  );
}

/**
 * Makes Row 0 to Row 39, whose texts differ and so can serve as keys. The name keeps home_list and
 * sheet_list apart when both are in the document.
 */
function List({ name }: { name: string }) {
  return (
    <ul data-key={`${name}_list`}>
      {Array.from({ length: 40 }, (_, index) => `Row ${index}`).map((row) => (
        <li key={row}>{row}</li>
      ))}
    </ul>
  );
}

/** Refuses to be left until its one step was taken back. */
function Steps() {
  const [step, setStep] = useState(2);
  // At step 2 the first argument is false, so going back runs the callback, which sets step 1. The
  // argument is then true, and the next attempt leaves the page.
  usePopScope(step === 1, () => setStep(1));
  return <Page title={`Step ${step}`} />;
}

/**
 * The components above use this constant only in handlers, after the module has loaded. Reading it
 * earlier, while the module is still being evaluated, would throw.
 */
const router = new Router({
  routes: [
    {
      name: 'shell',
      buildFrame: (frame) => <Tabs {...frame} />,
      branches: [
        { path: '/', name: 'home', build: () => <Home /> },
        { path: '/network', name: 'network', build: () => <Page title="Network" /> },
        { path: '/browser', name: 'browser', build: () => <Page title="Browser" /> },
      ],
    },
    { path: '/send', name: 'send', build: () => <Page title="Send">{<input data-key="amount" />}</Page> },
    { path: '/history', name: 'history', build: () => <Page title="History" /> },
    { path: '/steps', name: 'steps', build: () => <Steps />, style: () => slideUpStyle },
  ],
  buildError: ({ path }) => <Page title={`Nothing at ${path}`} />,
});
router.go('/');

/**
 * The router from the context hides the module's constant of the same name, but both are the same
 * object. Done closes the sheet with a value; the other button only pushes a page and doesn't
 * close the sheet itself.
 */
function SheetContent({ title }: { title: string }) {
  const route = useRoute<string>();
  const router = useRouter();
  return (
    <div className="sheet">
      <h2>{title}</h2>
      <p>The swap continues in the background. You can close this sheet at any time.</p>
      <button type="button" data-key="done" className="primary" onClick={() => route.close('done')}>
        Done
      </button>
      <button type="button" data-key="more" onClick={() => void router.push('/send')}>
        Send instead
      </button>
    </div>
  );
}

/** What the tests call. */
const actions = {
  router,
  snackBars,
  // The title changes only after the sheet has closed, so a test can wait for it. The options are
  // spread last and therefore override the label and the drag handle.
  sheet: async (options: Partial<SheetOptions> = {}) => {
    const result = await showSheet<string>(router, () => <SheetContent title="Swap started" />, {
      label: 'Swap',
      dragHandle: true,
      ...options,
    });
    // JSON keeps the quotes around a text, so a sheet closed with the word null would still differ
    // from one closed with null itself.
    document.title = JSON.stringify(result);
  },
  listSheet: () =>
    showSheet(router, () => <List name="sheet" />, {
      label: 'Orders',
      dragHandle: true,
      sizes: { initial: 0.6, min: 0.4, max: 0.92 },
    }),
  dialog: () =>
    showDialog<boolean>(
      router,
      (route) => (
        <div className="card">
          <h2>Stop the recovery?</h2>
          <p>Leaving now stops the scan, and it starts again the next time you open the wallet.</p>
          <button type="button" data-key="yes" className="primary" onClick={() => route.close(true)}>
            Stop and continue
          </button>
        </div>
      ),
      { label: 'Stop the recovery?' },
    ),
  barrier: () => showBlockingBarrier(router, 'Switching wallet', <div className="card">Switching…</div>),
};

declare global {
  interface Window {
    actions: typeof actions;
  }
}
window.actions = actions;

const container = document.getElementById('app');
// Without the container nothing is rendered, though window.actions is already set.
if (container) {
  createRoot(container).render(
    <RouterContext value={router}>
      <RootView>
        <SnackBarHost snackBars={snackBars} />
      </RootView>
    </RouterContext>,
  );
}
