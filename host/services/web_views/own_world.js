/**
 * Runs in every document, in a world of its own that the page can't see or change. What the page wants waits here until
 * the host asks for it, so that a flood of calls stays with the page that makes them.
 *
 * @param {string} mark begins the names of the events between this world and the page's
 */
export function ownWorld(mark) {
  const longestMessage = 4_000_000;
  /** A page can change its own all the time, and over longer ones the browser stands still, with all other pages. */
  const longestAddress = 32_768;
  const openCallLimit = 100;
  const titlePauseMs = 100;
  /** Until a document that Tab has left knows of it. */
  const leavingMs = 50;
  /** So long a finger lies still on what it chooses. */
  const holdMs = 650;
  const stillPixels = 15;
  /** So long a page may go on by a touch, as the browser sees it. */
  const touchMs = 5_000;
  /** Less than the browser's own second, after which it would open its list. */
  const pauseInNameMs = 900;
  /** In characters. What is longer is no address, and takes long to choose. */
  const longestWord = 5_000;
  /** @type {unknown[][]} */
  const messages = [];
  /** @type {(() => void) | null} */
  let deliver = null;
  /** Their lengths by their ids. @type {Map<unknown, number>} */
  const openCalls = new Map();
  let openLength = 0;
  /** What the chosen entry of the open list does. @type {(index: number) => void} */
  let takeEntry = () => {};
  /** @type {HTMLInputElement | null} */
  let openField = null;
  /** What pages want to see, by number. @type {Map<number, { place: HTMLVideoElement, video: MediaStreamConstraints['video'], address: string }>} */
  const captures = new Map();
  let lastCapture = 0;

  /** @param {unknown[]} message */
  const send = (...message) => {
    messages.push(message);
    deliver?.();
  };
  /** Of these only the newest counts. @param {unknown[]} message */
  const sendNewest = (...message) => {
    const older = messages.findIndex(([kind]) => kind === message[0]);
    if (older >= 0) {
      messages.splice(older, 1);
    }
    send(...message);
  };
  /** @type {Parameters<typeof addEventListener>[]} */
  const listeners = [];
  /** @type {typeof addEventListener} */
  const listen = (/** @type {Parameters<typeof addEventListener>} */ ...listener) => {
    listeners.push(listener);
    addEventListener(...listener);
  };
  // A page that writes itself anew takes all listeners away. Those that are still there are not added twice.
  const listenAgain = () => {
    for (const listener of listeners) {
      addEventListener(...listener);
    }
  };
  const renewals = new MutationObserver(listenAgain);
  /** @param {string} name @param {(detail: string) => void} listener */
  const hear = (name, listener) =>
    listen(mark + name, (event) => {
      event.stopImmediatePropagation();
      event.preventDefault(); // So the page knows that it was heard.
      listener(String(/** @type {CustomEvent} */ (event).detail));
    });
  /** @param {unknown[]} answer */
  const answerCall = (...answer) =>
    dispatchEvent(new CustomEvent(`${mark}answer`, { detail: JSON.stringify(answer) }));

  hear('call', (call) => {
    const [id, name, values] = JSON.parse(call);
    if (
      openCalls.size === openCallLimit ||
      openLength + call.length > longestMessage ||
      openCalls.has(id) ||
      !Array.isArray(values)
    ) {
      answerCall(id, false);
    } else {
      openCalls.set(id, call.length);
      openLength += call.length;
      send('call', id, String(name), JSON.stringify(values));
    }
  });

  /** Only what this very frame was touched for: an advertisement must not exchange an address that people copy. */
  const copy = (/** @type {string} */ text) => {
    if (navigator.userActivation.isActive && text.length <= longestMessage) {
      sendNewest('copy', text);
    }
  };
  hear('copy', copy);
  /** In this browser also that of a field. Of a password it is a row of dots, which nobody wants to copy. */
  const chosenText = () =>
    written instanceof HTMLInputElement && written.type === 'password' ? '' : String(getSelection());
  let copied = '';
  for (const act of /** @type {const} */ (['copy', 'cut'])) {
    listen(
      act,
      () => {
        copied = chosenText();
        // Once the page's own listeners have had their say. Where nothing is chosen, the clipboard stays as it is.
        setTimeout(() => copied && copy(copied));
      },
      true,
    );
    listen(act, (event) => {
      if (event.defaultPrevented) {
        copied = event.clipboardData?.getData('text/plain') ?? copied;
      }
    });
  }

  /** When the page last opened a list or a picker by itself, if nobody has touched it or chosen something since. */
  let openedAt = Number.NEGATIVE_INFINITY;
  /** Again and again they would cover the way out. @param {Event} event */
  const mayOpen = ({ isTrusted, timeStamp }) => {
    const may = isTrusted || timeStamp - openedAt > touchMs;
    if (may && !isTrusted) {
      openedAt = timeStamp;
    }
    return may;
  };
  /** @param {Element} field */
  const tellChange = (field) => {
    openedAt = Number.NEGATIVE_INFINITY; // Some pages go on with the next field.
    field.dispatchEvent(new Event('input', { bubbles: true, composed: true }));
    field.dispatchEvent(new Event('change', { bubbles: true }));
  };
  /** @param {HTMLInputElement} field @param {string} value */
  const fill = (field, value) => {
    if (field.value !== value) {
      field.value = value;
      tellChange(field);
    }
  };
  /** @param {EventTarget | undefined} target @returns {target is HTMLInputElement | HTMLTextAreaElement} */
  const isTextField = (target) =>
    target instanceof HTMLTextAreaElement ||
    (target instanceof HTMLInputElement &&
      (target.selectionStart !== null || /^(email|number)$/.test(target.type)));
  /** @param {EventTarget | undefined} target @returns {target is HTMLElement} */
  const isToWrite = (target) =>
    isTextField(target) ? !target.readOnly : target instanceof HTMLElement && target.isContentEditable;
  /** @type {Element | null} */
  let written = null;
  // Where people write, they can paste, too, and need the on-screen keyboard. An advertisement that only pretends to be that
  // place would get what they paste.
  listen('focusin', (event) => {
    if (!event.isTrusted) {
      return;
    }
    const [target] = event.composedPath();
    written = isToWrite(target) ? target : null;
    sendNewest('focus', written !== null);
  });
  listen('focusout', (event) => {
    // Otherwise the next one says what it is: between two texts the keyboard would close and open again.
    if (event.isTrusted && /** @type {FocusEvent} */ (event).relatedTarget === null) {
      written = null;
      sendNewest('focus', false);
    }
  });
  // That keyboard leaves the page less room. What people write into can lie in a frame, which hears nothing of that.
  listen('resize', () => {
    const { activeElement: focused } = document;
    (focused instanceof HTMLIFrameElement ? focused : written)?.scrollIntoView({ block: 'nearest' });
  });

  /** What the app offers to copy, as long as it is chosen. */
  let offered = '';
  /** This browser's own menu would be in no picture. @param {string} chosen @param {EventTarget[]} path of what it is for */
  const offerMenu = (chosen, path) => {
    offered = chosen.length <= longestMessage ? chosen : '';
    const canPaste = written !== null && path.includes(written);
    if (offered !== '' || canPaste) {
      sendNewest('menu', offered, canPaste);
    }
  };
  listen(
    'selectionchange',
    () => {
      if (offered !== '' && offered !== chosenText()) {
        offered = '';
        sendNewest('menu', '', false); // People no longer see what they would copy.
      }
    },
    true,
  );
  const controls =
    /^(button|checkbox|link|menuitem|menuitemcheckbox|menuitemradio|option|radio|switch|tab|treeitem)$/;
  /** @param {EventTarget} target */
  const isToPress = (target) =>
    target instanceof Element &&
    (target.matches('a[href], button, input, label, select, summary') ||
      controls.test(target.role ?? '') ||
      getComputedStyle(target).cursor === 'pointer');
  /**
   * Chooses the word at this place, and answers it. An address is one word, however its page marks its ends.
   *
   * @param {number} x
   * @param {number} y
   * @param {EventTarget[]} path
   */
  const chooseWord = (x, y, path) => {
    const selection = getSelection();
    const [target] = path;
    const field = isTextField(target) ? target : null;
    if (!selection || (field ? field.disabled : path.some(isToPress))) {
      return '';
    }
    if (isToWrite(target) && (!written || !path.includes(written))) {
      path.findLast(isToWrite)?.focus(); // Whoever is slow to begin there would lose the word to the first letter.
      return '';
    }
    const shadowRoots = path.filter((node) => node instanceof ShadowRoot);
    const caret = document.caretPositionFromPoint(x, y, { shadowRoots });
    const edge = caret?.getClientRect();
    const isOnText = edge && Math.hypot(edge.x - x, edge.y + edge.height / 2 - y) <= edge.height;
    if (field?.readOnly || (isOnText && field?.selectionStart === null)) {
      field.select();
      return chosenText();
    }
    if (!caret || !isOnText) {
      return '';
    }
    const { offsetNode, offset } = caret;
    const begin = () =>
      field ? field.setSelectionRange(offset, offset) : selection.collapse(offsetNode, offset);
    const textTo = (/** @type {string} */ direction) => {
      begin();
      selection.modify('extend', direction, 'paragraphboundary');
      return String(selection);
    };
    // A search through one that is much longer would take minutes.
    const before = textTo('backward').slice(-longestWord - 1);
    const after = textTo('forward').slice(0, longestWord + 1);
    begin();
    // Chinese and the like need no space beside an address.
    for (const letter of ['[^\\s()[\\]"“”⺀-\uffff]', '[^\\s!-⹿]']) {
      const start = before.match(`${letter}*$`)?.[0] ?? '';
      const end = after.match(`^${letter}*`)?.[0] ?? '';
      const { length } = (start + end).replace(/[.,;:!?]+$/, '');
      if (length > 0 && length <= longestWord) {
        for (let step = 0; step < start.length; step += 1) {
          selection.modify('move', 'backward', 'character');
        }
        for (let step = 0; step < length; step += 1) {
          selection.modify('extend', 'forward', 'character');
        }
        break;
      }
    }
    return chosenText();
  };
  /** Where a finger lies still. @type {{ x: number, y: number, timer: ReturnType<typeof setTimeout> } | null} */
  let hold = null;
  const endHold = () => {
    clearTimeout(hold?.timer);
    hold = null;
  };
  listen(
    'pointerdown',
    (event) => {
      if (event.isTrusted) {
        endHold();
        openedAt = Number.NEGATIVE_INFINITY;
        offered = ''; // The app takes its menu away.
      }
    },
    true,
  );
  listen(
    'touchstart',
    (event) => {
      const [finger, another] = event.isTrusted ? event.touches : [];
      if (finger && !another) {
        const { clientX: x, clientY: y } = finger;
        const path = event.composedPath();
        const timer = setTimeout(() => {
          // Games and drawings take the finger for themselves.
          if (!event.defaultPrevented) {
            offerMenu(chooseWord(x, y, path), path);
          }
        }, holdMs);
        hold = { x, y, timer };
      }
    },
    true,
  );
  for (const end of /** @type {const} */ (['pointermove', 'pointerup', 'pointercancel'])) {
    listen(
      end,
      (event) => {
        const { isTrusted, clientX, clientY } = /** @type {PointerEvent} */ (event);
        const isStill =
          hold && end === 'pointermove' && Math.hypot(clientX - hold.x, clientY - hold.y) <= stillPixels;
        if (isTrusted && !isStill) {
          endHold();
        }
      },
      true,
    );
  }

  /** Lists are as long as a person may still read them. */
  const cut = (/** @type {string} */ text) => text.slice(0, 500);
  const longestList = 5_000;

  /** The browser's own list would open in no picture. @param {Event} event @param {HTMLSelectElement} select */
  const openSelect = (event, select) => {
    if (
      select.disabled ||
      select.multiple ||
      select.size > 1 ||
      getComputedStyle(select).appearance === 'base-select'
    ) {
      return;
    }
    event.preventDefault();
    if (!mayOpen(event)) {
      return;
    }
    select.focus();
    const options = [...select.options].slice(0, longestList);
    takeEntry = (index) => {
      const chosen = options[index];
      // The page can have filled its list anew meanwhile.
      const option = chosen?.isConnected
        ? chosen
        : [...select.options].find(({ value }) => value === chosen?.value);
      if (option && !option.selected && !option.disabled) {
        option.selected = true;
        tellChange(select);
      }
    };
    const entries = options.map((option) => {
      const group = option.parentElement instanceof HTMLOptGroupElement ? option.parentElement : null;
      return {
        text: cut(option.label),
        group: cut(group?.label ?? ''),
        isSelected: option.selected,
        isEnabled: !option.disabled && !group?.disabled,
      };
    });
    sendNewest('list', entries);
  };
  /**
   * The browser's own pickers would be in no picture either. The fields themselves still take keys.
   *
   * @param {Event} event
   * @param {HTMLInputElement} field
   */
  const openPicker = (event, field) => {
    if (
      /^(date|datetime-local|month|week|time|color)$/.test(field.type) &&
      !field.disabled &&
      !field.readOnly
    ) {
      event.preventDefault();
      if (!mayOpen(event)) {
        return;
      }
      openField = field;
      const { type, value, min, max, step } = field;
      sendNewest('field', { type, value: cut(value), min: cut(min), max: cut(max), step: cut(step) });
    }
  };
  /** What a page suggests for a field, as far as it goes on with what stands there. @param {HTMLInputElement} field */
  const openSuggestions = (field) => {
    const typed = field.value.toLowerCase();
    const options = [...(field.list?.options ?? [])].slice(0, longestList);
    const isChosen = options.some(({ value }) => value === field.value);
    const fitting = options.filter(
      ({ value, label }) => isChosen || `${value}\n${label}`.toLowerCase().includes(typed),
    );
    takeEntry = (index) => fill(field, fitting[index]?.value ?? field.value);
    if (fitting.length > 0) {
      const entries = fitting.map(({ value, label }) => ({
        text: cut(label === value ? value : `${value} · ${label}`),
        group: '',
        isSelected: value === field.value,
        isEnabled: true,
      }));
      sendNewest('list', entries);
    }
  };
  /** @param {EventTarget | undefined} target */
  const isSuggesting = (target) =>
    target instanceof HTMLInputElement &&
    /^(text|search|url|tel|email|number)$/.test(target.type) &&
    !target.disabled &&
    !target.readOnly &&
    target.list !== null;
  /** A first touch is for writing, the next one for the suggestions. */
  let hadFocus = false;

  listen(
    'mousedown',
    (event) => {
      const [target] = event.composedPath();
      const select = target instanceof Element ? target.closest('select') : null;
      hadFocus = offered === '' && target instanceof Element && target.matches(':focus');
      if (!event.isTrusted) {
        return;
      }
      if (select) {
        openSelect(event, select);
      } else if (offered !== '') {
        event.preventDefault(); // The finger that has chosen it is lifted, and it stays chosen.
      }
    },
    true,
  );
  listen(
    'contextmenu',
    (event) => {
      const path = event.composedPath();
      // By then the page has its focus there, or a menu of its own.
      setTimeout(() => event.isTrusted && !event.defaultPrevented && offerMenu(chosenText(), path));
    },
    true,
  );
  /** When a letter was last typed, which leads through a closed list, as does a space that follows soon. */
  let letterAt = Number.NEGATIVE_INFINITY;
  listen(
    'keydown',
    (event) => {
      const [target] = event.composedPath();
      const isArrow = /^Arrow(Up|Down)$/.test(event.key);
      if (!event.isTrusted) {
        return;
      }
      openedAt = Number.NEGATIVE_INFINITY;
      const isOpening = /^( |F4)$/.test(event.key) || (event.altKey && isArrow);
      if (target instanceof HTMLSelectElement) {
        const isInName = event.key === ' ' && event.timeStamp - letterAt < pauseInNameMs;
        letterAt = isInName || /^\S$/.test(event.key) ? event.timeStamp : Number.NEGATIVE_INFINITY;
        if (!isInName && (isOpening || event.key === 'Enter')) {
          openSelect(event, target);
        }
      } else if (target instanceof HTMLInputElement && isOpening) {
        openPicker(event, target); // The browser's own would take all keys that follow.
      }
      if (isArrow && isSuggesting(target)) {
        event.preventDefault();
        openSuggestions(/** @type {HTMLInputElement} */ (target));
      }
    },
    true,
  );
  listen(
    'click',
    (event) => {
      const [field] = event.composedPath();
      // That finger wanted a text, and not what a tap there does. Keys have no such number.
      if (event.isTrusted && offered !== '' && event.detail > 0) {
        event.preventDefault();
        event.stopImmediatePropagation();
        return;
      }
      // A page presses its own fields for colours when somebody has pressed what stands for them.
      if (!(event.isTrusted || navigator.userActivation.isActive) || !(field instanceof HTMLInputElement)) {
        return;
      }
      if (isSuggesting(field)) {
        if (event.isTrusted && hadFocus) {
          openSuggestions(field);
        }
      } else {
        openPicker(event, field);
      }
    },
    true,
  );
  // Of a button that the page has drawn for it.
  listen(
    `${mark}picker`,
    (event) => {
      const [field] = event.composedPath();
      if (!navigator.userActivation.isActive) {
        return;
      }
      if (field instanceof HTMLSelectElement) {
        openSelect(event, field);
      } else if (field instanceof HTMLInputElement) {
        openPicker(event, field);
      }
    },
    true,
  );

  // Else each click would go to whoever has taken the mouse, whatever people see under it, and Escape is the app's way back.
  listen('pointerlockchange', () => document.exitPointerLock(), true);
  // Nobody sees the window in which the film would go on.
  listen('enterpictureinpicture', () => void document.exitPictureInPicture(), true);

  // Each page that goes out of sight is frozen for a moment. That stops films and calls, and nothing would start them again.
  /** @type {HTMLMediaElement[]} */
  let playing = [];
  listen(
    'freeze',
    () => {
      playing = [...document.querySelectorAll('audio, video')]
        .filter((media) => media instanceof HTMLMediaElement)
        .filter(({ paused }) => !paused);
    },
    true,
  );
  listen(
    'resume',
    () => {
      for (const media of playing.splice(0)) {
        media.play().catch(() => {}); // It needs a touch by now.
      }
    },
    true,
  );

  let isFormAnswer = false;
  let isToLetGo = false;
  // Links that other apps take. The browser would ask in a dialog that nobody sees, and take no touch until it is answered.
  navigation.addEventListener('navigate', (event) => {
    const { url, sameDocument } = event.destination;
    if (isToLetGo && event.navigationType === 'traverse') {
      isToLetGo = false;
      event.stopImmediatePropagation();
    } else if (event.cancelable && !/^(https?|about|blob|data|javascript):/i.test(url)) {
      event.preventDefault();
      sendNewest('elsewhere', url.slice(0, longestMessage));
    } else if (event.cancelable && sameDocument && url.length > longestAddress) {
      event.preventDefault();
    } else if (event.navigationType === 'reload' && isFormAnswer) {
      // The site's service worker could send the form once more, and the host would hear nothing of it.
      event.preventDefault();
      sendNewest('reload');
    }
  });

  /** A program that has just let go of the camera, such as the app itself, still holds it for a moment. */
  const openCamera = async (/** @type {MediaStreamConstraints['video']} */ video) => {
    for (let attempt = 1; ; attempt += 1) {
      try {
        return await navigator.mediaDevices.getUserMedia({ video });
      } catch (error) {
        if (/** @type {Error} */ (error).name !== 'NotReadableError' || attempt === 5) {
          throw error;
        }
        await new Promise((done) => setTimeout(done, 300));
      }
    }
  };
  listen(`${mark}capture`, (event) => {
    event.stopImmediatePropagation();
    const { relatedTarget: place } = /** @type {MouseEvent} */ (event);
    if (place instanceof HTMLVideoElement && captures.size < openCallLimit) {
      event.preventDefault(); // Else the page knows that nobody takes it.
      const { video, audio } = JSON.parse(place.title);
      lastCapture += 1;
      captures.set(lastCapture, { place, video, address: location.href });
      send('capture', lastCapture, Boolean(video), Boolean(audio));
    }
  });

  let watchTitle = () => {};
  if (self === top) {
    listen('visibilitychange', () => document.visibilityState === 'visible' && sendNewest('front'), true);
    const openDialogs = () => document.querySelectorAll('dialog:modal');
    const tellFullScreen = (/** @type {boolean} */ isAsked) =>
      sendNewest('fullScreen', document.fullscreenElement !== null || isAsked);
    // One that its page removes closes without a word.
    const removals = new IntersectionObserver(() => {
      if (openDialogs().length === 0) {
        removals.disconnect();
        tellFullScreen(false);
      }
    });
    for (const change of ['fullscreenchange', 'toggle']) {
      listen(
        change,
        () => {
          const dialogs = openDialogs();
          for (const dialog of dialogs) {
            removals.observe(dialog);
          }
          // A page that opens the next dialog by itself would keep people from going back.
          tellFullScreen(navigator.userActivation.isActive && dialogs.length > 0);
        },
        true,
      );
    }
    let title = '';
    let isWaiting = false;
    const look = () => {
      isWaiting = false;
      if (document.title !== title) {
        title = document.title;
        sendNewest('title', cut(title));
      }
    };
    const lookSoon = () => {
      if (!isWaiting) {
        isWaiting = true;
        setTimeout(look, titlePauseMs);
      }
    };
    watchTitle = () => {
      title = '';
      look();
      if (document.head) {
        const all = { childList: true, subtree: true, characterData: true };
        new MutationObserver(lookSoon).observe(document.head, all);
      }
    };
    listen('DOMContentLoaded', watchTitle);
  }

  return {
    /** Called for each document. A window's first one is empty, and the next of the same site takes over all that it has here. */
    attend() {
      renewals.observe(document, { childList: true });
      listenAgain();
      if (document.readyState !== 'loading') {
        watchTitle();
      }
      return { origin: self.origin, isMainFrame: self === top };
    },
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
      openLength -= openCalls.get(id) ?? 0;
      openCalls.delete(id);
      answerCall(id, succeeded, text);
    },
    /** The page may be the answer to a form: the host loads it again in its place. */
    leaveReloads() {
      isFormAnswer = true;
    },
    /** The page doesn't hear of the next way back, and can't be in it. */
    letGo() {
      isToLetGo = true;
    },
    /** @param {number} index */
    choose: (index) => takeEntry(index),
    /** Opens the camera here, where no page can change what is called, or call it again. @param {number} id @param {boolean} isAllowed */
    async capture(id, isAllowed) {
      const capture = captures.get(id);
      captures.delete(id);
      if (!capture) {
        return;
      }
      const { place, video, address } = capture;
      let problem = ['NotAllowedError', 'Permission denied'];
      // Who was allowed on one address isn't on the next, even if that is the same document.
      if (isAllowed && location.href === address) {
        try {
          place.srcObject = await openCamera(video);
          problem = [];
        } catch (error) {
          const { name, message } = /** @type {Error} */ (error);
          problem = [name, message];
        }
      }
      place.dispatchEvent(new CustomEvent(mark, { detail: JSON.stringify(problem) }));
    },
    leaveFullScreen: () =>
      document.fullscreenElement
        ? document.exitFullscreen()
        : [...document.querySelectorAll('dialog')]
            .findLast((dialog) => dialog.matches(':modal'))
            ?.requestClose(),
    /** @param {string} value */
    fill: (value) => openField && fill(openField, value),
    /** Some pages take it themselves, such as a code for several fields. @param {string} text */
    paste(text) {
      const clipboardData = new DataTransfer();
      clipboardData.setData('text/plain', text);
      const event = new ClipboardEvent('paste', {
        clipboardData,
        bubbles: true,
        cancelable: true,
        composed: true,
      });
      if (written?.dispatchEvent(event)) {
        document.execCommand('insertText', false, text);
      }
    },
    /** After Tab: beyond the last control the browser has none of its own, and the keys would be lost. @param {boolean} isBack */
    beginAnew(isBack) {
      setTimeout(() => {
        if (!document.hasFocus()) {
          const controls = document.querySelectorAll(
            'a[href], button, input, select, textarea, [tabindex], [contenteditable]',
          );
          const reachable = [...controls].filter(
            (control) =>
              control instanceof HTMLElement &&
              control.tabIndex >= 0 &&
              !control.matches(':disabled') &&
              control.checkVisibility({ visibilityProperty: true }),
          );
          /** @type {HTMLElement | undefined} */ (reachable.at(isBack ? -1 : 0))?.focus();
        }
      }, leavingMs);
    },
  };
}
