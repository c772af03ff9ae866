// @vitest-environment happy-dom
import { cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { PageList } from './show_page_list';

afterEach(cleanup);

// Zano has the focus at first, as no entry is selected. With "aav", the first letter leads to Ape,
// the second to Aave, and the third stays there.
test.each([
  ['b', 'Bitcoin'],
  ['bb', 'Bnb'],
  ['bbb', 'Bitcoin'],
  ['bn', 'Bnb'],
  ['aav', 'Aave'],
])('letters lead through each list anew: "%s" to %s', (letters, name) => {
  const entries = ['Zano', 'Bitcoin', 'Ape', 'Bnb', 'Aave'].map((text) => ({
    text,
    group: '',
    isSelected: false,
    isEnabled: true,
  }));
  render(<PageList entries={entries} onChoose={() => {}} />);
  // Enter clears the letters, which outlive a case because the module keeps them.
  for (const key of [...letters, 'Enter']) {
    fireEvent.keyDown(document.activeElement ?? document.body, { key });
  }
  expect(document.activeElement?.textContent).toBe(name);
});
