// @vitest-environment happy-dom
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { makeMissedClicks } from '#/toolkit/navigation/missed_clicks';
import { ReorderableList } from './reorderable_list';

test('a slow tap opens an item though the phone’s own long press comes sooner than the one that lifts it', () => {
  const open = vi.fn();
  render(
    <ReorderableList
      items={['Bitcoin']}
      keyOf={(item) => item}
      renderItem={(item) => (
        <div data-drag-handle>
          <button type="button" onClick={open}>
            {item}
          </button>
        </div>
      )}
      onReorder={() => {}}
      gap={0}
    />,
  );
  const button = screen.getByRole('button');
  document.elementFromPoint = () => button;
  const stop = makeMissedClicks();
  const touch = { pointerId: 1, pointerType: 'touch', isPrimary: true };
  fireEvent.pointerDown(button, touch);
  fireEvent(button, new PointerEvent('contextmenu', { ...touch, bubbles: true, cancelable: true }));
  fireEvent.pointerUp(button, touch);
  expect(open).toHaveBeenCalledOnce();
  stop();
});
