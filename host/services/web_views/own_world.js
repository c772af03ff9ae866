/**
 * Runs in every document, in a world of its own that the page can't see or change. What the page wants waits here until
 * the host asks for it, so that a flood of calls stays with the page that makes them.
 *
 * @param {string} mark begins the names of the events between this world and the page's
 */
export function ownWorld(mark) {
  const longestMessage = 4_000_000;
  const openCallLimit = 100;
  /** @type {unknown[][]} */
  const messages = [];
  /** @type {(() => void) | null} */
  let deliver = null;
  let openCalls = 0;
  /** @type {HTMLSelectElement | null} */
  let openSelect = null;
  /** @type {HTMLInputElement | null} */
  let openField = null;

  /** @param {unknown[]} message */
  const send = (...message) => {
    messages.push(message);
    deliver?.();
  };
  /** @param {string} name @param {(detail: string) => void} listener */
  const hear = (name, listener) =>
    addEventListener(mark + name, (event) => {
      event.stopImmediatePropagation();
      listener(String(/** @type {CustomEvent} */ (event).detail));
    });
  /** @param {unknown[]} answer */
  const answerCall = (...answer) =>
    dispatchEvent(new CustomEvent(`${mark}answer`, { detail: JSON.stringify(answer) }));

  hear('call', (call) => {
    const [id, name, values] = JSON.parse(call);
    if (openCalls === openCallLimit || call.length > longestMessage) {
      answerCall(id, false);
    } else {
      openCalls += 1;
      send('call', id, String(name), JSON.stringify(values));
    }
  });

  const copy = (/** @type {string} */ text) => text.length <= longestMessage && send('copy', text);
  hear('copy', copy);
  let copied = '';
  addEventListener(
    'copy',
    () => {
      const field = document.activeElement;
      copied =
        field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement
          ? field.value.slice(field.selectionStart ?? 0, field.selectionEnd ?? 0)
          : String(getSelection());
      // Once the page's own listeners have had their say.
      setTimeout(() => copy(copied));
    },
    true,
  );
  addEventListener('copy', (event) => {
    if (event.defaultPrevented) {
      copied = event.clipboardData?.getData('text/plain') ?? copied;
    }
  });

  /** @param {Element} field */
  const tellChange = (field) => {
    field.dispatchEvent(new Event('input', { bubbles: true, composed: true }));
    field.dispatchEvent(new Event('change', { bubbles: true }));
  };

  /** The browser's own list would open in no picture. */
  const openList = (/** @type {Event} */ event) => {
    const [target] = event.composedPath();
    const select = target instanceof Element ? target.closest('select') : null;
    if (
      !event.isTrusted ||
      !select ||
      select.disabled ||
      select.multiple ||
      select.size > 1 ||
      getComputedStyle(select).appearance === 'base-select'
    ) {
      return;
    }
    event.preventDefault();
    select.focus();
    openSelect = select;
    const entries = [...select.options].slice(0, 5_000).map((option) => {
      const group = option.parentElement instanceof HTMLOptGroupElement ? option.parentElement : null;
      return {
        text: option.label.slice(0, 500),
        group: group?.label.slice(0, 500) ?? '',
        isSelected: option.selected,
        isEnabled: !option.disabled && !group?.disabled,
      };
    });
    send('list', entries);
  };
  addEventListener('mousedown', openList, true);
  addEventListener(
    'keydown',
    (event) => {
      if (
        event.key === ' ' ||
        event.key === 'Enter' ||
        (event.altKey && /^Arrow(Up|Down)$/.test(event.key))
      ) {
        openList(event);
      }
    },
    true,
  );

  // Nor would its pickers. The fields themselves still take keys.
  addEventListener(
    'click',
    (event) => {
      const [field] = event.composedPath();
      if (
        event.isTrusted &&
        field instanceof HTMLInputElement &&
        /^(date|datetime-local|month|week|time|color)$/.test(field.type) &&
        !field.disabled &&
        !field.readOnly
      ) {
        event.preventDefault();
        openField = field;
        const { type, value, min, max, step } = field;
        send('field', { type, value, min, max, step });
      }
    },
    true,
  );

  // Links that other apps take. The browser would ask in a dialog that nobody sees, and take no touch until it is answered.
  navigation.addEventListener('navigate', (event) => {
    const { url } = event.destination;
    if (event.cancelable && !/^(https?|about|blob|data|javascript):/i.test(url)) {
      event.preventDefault();
      send('elsewhere', url.slice(0, longestMessage));
    }
  });

  if (self === top) {
    let title = '';
    const look = () => {
      if (document.title !== title) {
        title = document.title;
        send('title', title.slice(0, 500));
      }
    };
    addEventListener('DOMContentLoaded', () => {
      look();
      new MutationObserver(look).observe(document.head, {
        childList: true,
        subtree: true,
        characterData: true,
      });
    });
  }

  return {
    origin: self.origin,
    isMainFrame: self === top,
    /** Resolves when there is something; a later call takes the place of the first. */
    next: () =>
      new Promise((resolve) => {
        deliver = () => {
          if (messages.length > 0) {
            deliver = null;
            resolve(messages.splice(0, 16));
          }
        };
        deliver();
      }),
    /** @param {number} id @param {boolean} succeeded @param {string} text */
    answer(id, succeeded, text) {
      openCalls -= 1;
      answerCall(id, succeeded, text);
    },
    /** @param {number} index */
    choose(index) {
      const option = openSelect?.options[index];
      if (openSelect && option && !option.selected && !option.disabled) {
        option.selected = true;
        tellChange(openSelect);
      }
    },
    /** @param {string} value */
    fill(value) {
      if (openField && openField.value !== value) {
        openField.value = value;
        tellChange(openField);
      }
    },
  };
}
