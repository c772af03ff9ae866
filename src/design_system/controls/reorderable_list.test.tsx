// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { makeMissedClicks } from '#/toolkit/navigation/missed_clicks';
import { ReorderableList } from './reorderable_list';

afterEach(cleanup);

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
  // There is no layout to find the button by, so any point answers with it.
  document.elementFromPoint = () => button;
  // The list leaves a long touch that lifted nothing to this; it has to listen before the finger
  // comes down.
  const stop = makeMissedClicks();
  const touch = { pointerId: 1, pointerType: 'touch', isPrimary: true };
  fireEvent.pointerDown(button, touch);
  // The phone's long press. For a touch without a drag the list neither prevents it nor opens a
  // menu.
  fireEvent(button, new PointerEvent('contextmenu', { ...touch, bubbles: true, cancelable: true }));
  fireEvent.pointerUp(button, touch);
  // Exactly once: the tap is neither lost nor made into two clicks.
  expect(open).toHaveBeenCalledOnce();
  stop();
});

/** Keeps the order that it gets. */
function List() {
  // The order has to come back as new items, since the list scrolls only after the joined keys
  // have changed.
  const [items, setItems] = useState(['Bitcoin', 'Zano']);
  return (
    <ReorderableList
      items={items}
      keyOf={(item) => item}
      renderItem={(item) => <button type="button">{item}</button>}
      onReorder={(order) => setItems([...order])}
      gap={0}
    />
  );
}

test('what was tapped and then goes elsewhere by keys stays in sight', () => {
  render(<List />);
  const button = screen.getByText('Bitcoin');
  button.focus();
  // Bound before it is replaced below, so that other selectors still get their true answer.
  const matches = button.matches.bind(button);
  // A finger has put the focus there.
  Object.assign(button, {
    // With the ring denied, only the list's own note that keys moved the item can make it scroll.
    matches: (selector: string) => selector !== ':focus-visible' && matches(selector),
  });
  const show = vi.spyOn(button, 'scrollIntoView');
  // End asks for the last place: "Bitcoin" goes from 0 to 1. Without Alt the list would move
  // nothing.
  fireEvent.keyDown(button, { key: 'End', altKey: true });
  expect(screen.getAllByRole('button').map(({ textContent }) => textContent)).toEqual(['Zano', 'Bitcoin']);
  // The focus has to stay on the same element through the move, as the spy sits on that button
  // alone.
  expect(show).toHaveBeenCalledOnce();
});
