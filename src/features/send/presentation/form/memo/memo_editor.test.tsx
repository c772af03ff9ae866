// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { MemoEditor } from './memo_editor';

afterEach(cleanup);

test('counts what people see as characters, and says when there is no more room', () => {
  const onChanged = vi.fn();
  render(<MemoEditor initialMemo="" onChanged={onChanged} onDone={() => {}} />);
  const field = screen.getByRole('textbox');
  const type = (value: string) => fireEvent.change(field, { target: { value } });

  type('👨‍👩‍👧 ahoy');
  // The family is several code points joined into one visible character, so it counts as 1, and
  // the space and "ahoy" add 5.
  expect(screen.getByText('6 / 512')).toBeTruthy();
  expect(screen.queryByText("That's as long as a message can be.")).toBeNull();

  // Two bytes each.
  type('é'.repeat(257));
  // 257 letters would take 514 bytes. The last one is dropped, and 256 fill the 512 bytes exactly,
  // though the counter seems to be halfway.
  expect(onChanged).toHaveBeenLastCalledWith('é'.repeat(256));
  expect(screen.getByText('256 / 512')).toBeTruthy();
  expect(screen.getByText("That's as long as a message can be.")).toBeTruthy();
});
