// @vitest-environment happy-dom
import { expect, onTestFinished, test } from 'vitest';
import { joinTabEnds } from './join_tab_ends';

test.each([
  { from: 'Delete', leaves: 'end', to: 'Cancel' },
  { from: 'Cancel', leaves: 'start', to: 'Delete' },
  // Above each other, they are gone through in the order in which they are seen.
  { from: 'Cancel', leaves: 'end', to: 'Delete' },
  { from: 'Delete', leaves: 'start', to: 'Cancel' },
])('Tab goes round: %o', ({ from, leaves, to }) => {
  document.body.innerHTML = '<button>Cancel</button><button>Delete</button>';
  const buttons = [...document.querySelectorAll('button')];
  onTestFinished(joinTabEnds());
  buttons.find(({ textContent }) => textContent === from)?.focus();
  const edge = leaves === 'end' ? document.body.lastElementChild : document.body.firstElementChild;
  (edge as HTMLElement).focus();
  expect(document.activeElement?.textContent).toBe(to);
});
