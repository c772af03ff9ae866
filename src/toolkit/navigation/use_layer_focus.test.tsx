// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { type ReactNode, useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { showPages } from './testing/show_pages';
import { useStepFocus } from './use_step_focus';

afterEach(cleanup);

/**
 * Page renews this on each render, so a test can swap what the open page draws from outside React.
 */
let show: (view: ReactNode) => void;

/**
 * Holds one view as state. A new view changes the DOM inside the same route, so the layer's
 * MutationObserver sees it as it would see a page redrawing itself.
 */
function Page({ first }: { first: ReactNode }) {
  const [view, setView] = useState(first);
  show = setView;
  return view;
}

function Step({ title }: { title: string }) {
  const heading = useStepFocus();
  return (
    <h1 ref={heading} tabIndex={-1}>
      {title}
    </h1>
  );
}

/**
 * Rows are keyed by name, so leaving one out removes just its `li` and the others keep their DOM
 * nodes. The removal record then names the real neighbours.
 */
const list = (names: readonly string[]) => (
  <ul>
    {names.map((name) => (
      <li key={name}>
        <button type="button">{name}</button>
      </li>
    ))}
  </ul>
);

const open = (first: ReactNode) => showPages({ '/': () => <Page first={first} /> });

const focused = () => document.activeElement?.textContent;

test.each([
  { deleted: 'Ben', next: 'Cid' },
  { deleted: 'Cid', next: 'Ben' },
])(
  'when the row of $deleted has gone, be it below a sheet, keys go on at $next',
  async ({ deleted, next }) => {
    const names = ['Ann', 'Ben', 'Cid'];
    const others = names.filter((name) => name !== deleted);
    const router = open(list(names));
    screen.getByText(deleted).focus();
    // The heir is the `li` after the lost row, or the one before it if none follows: without Ben
    // that is Cid, without Cid it is Ben. The row itself gets the focus, not its button, but both
    // have the same text.
    act(() => show(list(others)));
    await vi.waitFor(() => expect(focused()).toBe(next));

    act(() => show(list(names)));
    screen.getByText(deleted).focus();
    const sheet = router.present({ kind: 'overlay', name: 'sheet', build: () => 'Delete?' });
    await vi.waitFor(() => expect(focused()).toBe('Delete?'));
    // The sheet has the focus now, so the page below can only remember the neighbour. Closing the
    // sheet focuses it within `act`, which is why the last check waits for nothing.
    act(() => show(list(others)));
    act(() => sheet.close());
    expect(focused()).toBe(next);
  },
);

test('a step that goes hands the focus on, also where its heading was the first to take it', async () => {
  // The heading focuses itself in its own layout effect, before the layer listens for `focusin`.
  // The layer has to pick it up from `document.activeElement`, or it wouldn't know what was lost.
  open(<Step title="PIN" />);
  expect(focused()).toBe('PIN');
  act(() => show(<h2>Password</h2>));
  await vi.waitFor(() => expect(document.activeElement?.matches('[data-route]')).toBe(true));
});

test('a page is called by the heading that it has now', async () => {
  open(<h1>Choose a validator</h1>);
  screen.getByRole('group', { name: 'Choose a validator' });
  // The new key replaces the heading that `aria-labelledby` points to, so the layer must look for
  // another. The observer does that after the change, hence the wait.
  act(() => show(<Step key="done" title="Staked" />));
  await vi.waitFor(() => screen.getByRole('group', { name: 'Staked' }));
});

test('a button that goes leaves the focus to what is around it and has a box', async () => {
  // The `div` outlives the button but has no box, so the search goes on outwards to the section.
  const row = (button: ReactNode) => (
    <section>
      To
      <div style={{ display: 'contents' }}>{button}</div>
    </section>
  );
  open(row(<button type="button">Clear</button>));
  screen.getByText('Clear').focus();
  act(() => show(row(null)));
  await vi.waitFor(() => expect(document.activeElement?.localName).toBe('section'));
});

test('keys go on in the field that they have emptied with its own button', async () => {
  const search = (button: ReactNode) => (
    <label>
      <input />
      <span>{button}</span>
    </label>
  );
  open(search(<button type="button">Clear</button>));
  screen.getByText('Clear').focus();
  // A text field inherits the focus only while real keys are in use; otherwise that would open the
  // on-screen keyboard.
  fireEvent.keyDown(screen.getByText('Clear'), { key: 'Enter', code: 'Enter' });
  act(() => show(search(null)));
  await vi.waitFor(() => expect(document.activeElement).toBe(screen.getByRole('textbox')));
});

test('what has given the focus up and taken it back at once hands it on like any other', async () => {
  open(list(['Ann', 'Ben', 'Cid']));
  const button = screen.getByText('Ann');
  button.focus();
  button.blur(); // As the field of a web page does, to open the on-screen keyboard.
  button.focus();
  // Lets the timer that `blur` has started run first. Taking the focus back has cleared what was
  // given up, so the timer must leave the remembered place alone.
  await new Promise((resolve) => setTimeout(resolve));
  act(() => show(list(['Ben', 'Cid'])));
  await vi.waitFor(() => expect(focused()).toBe('Ben'));
});

test('a button that was drawn anew keeps the focus, and none that only has its name in the code gets it', async () => {
  // The section's key forces a new button each time, while `data-key` stays the same. The
  // `aria-label` decides whether it is the same control, so the differing text doesn't matter.
  const row = (key: string, name: string) => (
    <section key={key}>
      <button type="button" data-key="delete" aria-label={`Delete ${name}`}>
        {key}
      </button>
    </section>
  );
  open(row('first', 'Ann'));
  screen.getByText('first').focus();
  act(() => show(row('second', 'Ann')));
  await vi.waitFor(() => expect(document.activeElement).toBe(screen.getByText('second')));
  act(() => show('The wallet is closed.'));
  await vi.waitFor(() => expect(document.activeElement?.matches('[data-route]')).toBe(true));
  // The page only had the focus on loan from Ann's button, so her button gets it back when it
  // returns. Ben's has the same `data-key` but another name, and the focus stays with the page.
  act(() => show(row('again', 'Ann')));
  await vi.waitFor(() => expect(document.activeElement).toBe(screen.getByText('again')));
  act(() => show(row('third', 'Ben')));
  await vi.waitFor(() => expect(document.activeElement?.matches('[data-route]')).toBe(true));
});

test('a button that is out of reach for a while has the focus again afterwards', async () => {
  const row = (isBusy: boolean) => (
    <section>
      <div inert={isBusy}>
        <button type="button">Check backup</button>
      </div>
    </section>
  );
  // The button stays in the document throughout. While its `div` is inert the section holds the
  // focus for it, and the same node gets it back afterwards.
  open(row(false));
  const button = screen.getByText('Check backup');
  button.focus();
  act(() => show(row(true)));
  await vi.waitFor(() => expect(document.activeElement?.localName).toBe('section'));
  act(() => show(row(false)));
  await vi.waitFor(() => expect(document.activeElement).toBe(button));
});

test('what takes no focus yet leaves it to its page', () => {
  open(
    <button type="button" disabled data-takes-focus>
      Phrase
    </button>,
  );
  expect(document.activeElement?.matches('[data-route]')).toBe(true);
});

test('Tab goes on into what a page shows only after its way back', async () => {
  const page = (key: string, others: readonly string[]) => (
    <main key={key}>
      {['Back', ...others].map((name) => (
        <button key={name} type="button" data-key={name}>
          {name}
        </button>
      ))}
    </main>
  );
  open(page('loading', []));
  screen.getByText('Back').focus();
  for (let presses = 0; presses < 2; presses += 1) {
    (document.body.lastElementChild as HTMLElement).focus(); // Where Tab leads from the last control.
    expect(focused()).toBe('Back');
  }
  // Both presses found nothing beyond Back and are made up for now: from the new Back button one
  // leads to Paste, the second to Scan.
  act(() => show(page('form', ['Paste', 'Scan', 'Review'])));
  await vi.waitFor(() => expect(focused()).toBe('Scan'));
});
