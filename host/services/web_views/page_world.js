/**
 * Runs in every document before the page's own scripts, and in their world. It holds nothing that a page may not know.
 *
 * @param {string} mark begins the names of the events between the two worlds
 * @param {((callHandler: (name: string, ...values: unknown[]) => Promise<string>) => void)[]} scripts for the page itself,
 *   not for frames in it
 */
export function pageWorld(mark, scripts) {
  const { parse, stringify } = JSON;
  /** @type {Map<number, { resolve: (text: string) => void, reject: (error: Error) => void }>} */
  const calls = new Map();
  let lastCall = 0;
  const { CustomEvent } = window;
  const dispatch = window.dispatchEvent.bind(window);
  /** False when it was heard. @param {string} name @param {string} detail */
  const tell = (name, detail) => dispatch(new CustomEvent(mark + name, { detail, cancelable: true }));

  const { addEventListener, queueMicrotask, setTimeout } = window;
  const hearAnswer = (/** @type {Event} */ event) => {
    event.stopImmediatePropagation();
    const [id, succeeded, text] = parse(/** @type {CustomEvent} */ (event).detail);
    const call = calls.get(id);
    calls.delete(id);
    if (succeeded) {
      call?.resolve(text);
    } else {
      call?.reject(new Error('The request was refused.'));
    }
  };
  /** @param {string} name @param {unknown[]} values */
  const callHandler = (name, ...values) =>
    new Promise((resolve, reject) => {
      lastCall += 1;
      calls.set(lastCall, { resolve, reject });
      const call = stringify([lastCall, name, values]);
      // A page that has just written itself anew has taken all listeners away; the other world's come back by then, or a
      // little later in a window that another page has written.
      addEventListener(`${mark}answer`, hearAnswer);
      const send = () => tell('call', call) && setTimeout(send, 50);
      queueMicrotask(send);
    });

  // This browser's clipboard is not the person's.
  if (window.Clipboard) {
    const { write, writeText } = Clipboard.prototype;
    const mayCopy = () => navigator.userActivation.isActive;
    Clipboard.prototype.writeText = async function (text) {
      if (!mayCopy()) {
        return writeText.call(this, text);
      }
      tell('copy', String(text));
    };
    Clipboard.prototype.write = async function (items) {
      const item = items.find(({ types }) => types.includes('text/plain'));
      if (!item || !mayCopy()) {
        return write.call(this, items);
      }
      tell('copy', await new Response(await item.getType('text/plain')).text());
    };
  }

  // Nor would anybody see its pickers: the other world opens those that people see.
  for (const { prototype } of [HTMLInputElement, HTMLSelectElement]) {
    const { showPicker } = prototype;
    prototype.showPicker = function () {
      const request = new CustomEvent(`${mark}picker`, { composed: true, cancelable: true });
      if (this.dispatchEvent(request)) {
        showPicker.call(this); // It isn't allowed, or chooses files.
      }
    };
  }

  if (self === top) {
    for (const script of scripts) {
      try {
        script(callHandler);
      } catch (error) {
        console.error(error);
      }
    }
  }
}
