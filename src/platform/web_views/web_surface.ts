import { usesRealKeys } from '#/toolkit/navigation/real_keys';
import type { Clipboard } from '../clipboard/clipboard';
import { keyInput, modifiersOf } from './key_input';
import { UnreadPresses } from './unread_presses';
import type { WebField, WebInput, WebViewSize } from './web_views_host';

export interface WebSurfaceListener {
  /** Null while nobody can see it. */
  show(size: WebViewSize | null): void;
  drawn(): void;
  input(input: WebInput): void;
  readonly clipboard: Clipboard;
}

interface Place {
  readonly x: number;
  readonly y: number;
}

const pixelsOfLine = 16;
const doubleClickMs = 500;
/** A wheel turns in steps, and a pinch on a trackpad comes as many small ones. */
const largestZoomStep = 25;
const zoomEndMs = 200;
/** A finger that wanders further means no menu. */
const stillPixels = 15;
/** A page could have people tap where a button of the menu is about to come. Nobody means it before. */
const menuAimMs = 400;
const copiedMs = 1_500;
/** A hand that shakes taps once more after it has held something, and doesn't mean it. */
const secondTapMs = 500;

/** Draws the pictures of a page, and tells what fingers, mouse and keys do on them. */
export class WebSurface {
  readonly element = document.createElement('div');
  readonly #listener: WebSurfaceListener;
  readonly #canvas = document.createElement('canvas');
  readonly #context = this.#canvas.getContext('2d', { alpha: false, desynchronized: true });
  /** Takes the keys: so an input method works here as in any other field. */
  readonly #field = document.createElement('textarea');
  readonly #fingers = new Map<number, { readonly id: number; readonly x: number; readonly y: number }>();
  readonly #unread = new UnreadPresses();
  readonly #sight = new IntersectionObserver(() => this.#look());
  readonly #room = new ResizeObserver(() => this.#look());
  #picker: HTMLInputElement | null = null;
  #shown = '';
  #lastPicture = 0;
  #drawnPicture = 0;
  #lastTouch = Number.NEGATIVE_INFINITY;
  #takenTouch = Number.NEGATIVE_INFINITY;
  #zoom: { width: number; timer: number } | null = null;
  /** Where a finger or the right button has asked for the menu, if it was one. */
  #asked: Place | null = null;
  /** How often the page's own focus has changed. */
  #focusChanges = 0;
  readonly #menu = document.createElement('div');
  /** Into this page, since the last Escape. */
  #hasWritten = false;
  #lastClick = { time: Number.NEGATIVE_INFINITY, x: 0, y: 0, count: 0 };

  constructor(listener: WebSurfaceListener) {
    this.#listener = listener;
    const { element } = this;
    element.dataset.key = 'web_page';
    // Not "hidden": a field at its lower edge would push the picture up as soon as it has the focus.
    element.style.cssText =
      'position:relative;overflow:clip;width:100%;height:100%;touch-action:none;user-select:none;background:#fff';
    this.#canvas.style.display = 'none';
    this.#field.style.cssText =
      'position:absolute;width:1px;height:1em;padding:0;border:0;opacity:0;resize:none;pointer-events:none;font-size:16px';
    this.#field.autocapitalize = 'off';
    this.#field.spellcheck = false;
    this.#field.setAttribute('autocomplete', 'off');
    this.#field.setAttribute('aria-label', 'Web page');
    this.isWriting = false;
    element.append(this.#canvas, this.#field, this.#menu);
    this.#takePointers();
    this.#takeKeys();
  }

  /** Whether it is the one on the screen, also while a dialog of the device covers the whole app. */
  get isInSight(): boolean {
    return this.element.checkVisibility();
  }

  /** False while something of the app's own lies above it, such as a sheet. */
  get isInReach(): boolean {
    return this.isInSight && this.element.closest('[inert]') === null;
  }

  /** Whether the page's own focus is on a text. Where people write, they can paste, too. */
  get isWriting(): boolean {
    return this.#field.getAttribute('aria-readonly') === 'false';
  }

  set isWriting(isWriting: boolean) {
    const field = this.#field;
    this.#focusChanges += 1;
    field.setAttribute('aria-readonly', `${!isWriting}`);
    const inputMode = isWriting ? 'text' : 'none';
    // The on-screen keyboard would come with each touch. It comes and goes with the focus alone.
    if (field.inputMode !== inputMode) {
      field.inputMode = inputMode;
      if (document.activeElement === field) {
        field.blur();
        field.focus({ preventScroll: true });
      }
    }
    if (!isWriting) {
      this.#menu.querySelector('[data-key=web_page_paste]')?.remove();
    }
  }

  /** The page is a new one, which doesn't know yet how large it is. */
  start(): void {
    this.#shown = '';
    for (const observer of [this.#sight, this.#room]) {
      observer.disconnect();
      observer.observe(this.element);
    }
    document.removeEventListener('visibilitychange', this.#look);
    document.addEventListener('visibilitychange', this.#look);
  }

  /** What people did on the page before has nothing to do with the one that has come. */
  beginPage(): void {
    this.#endMenu();
    this.#hasWritten = false;
  }

  end(): void {
    this.#sight.disconnect();
    this.#room.disconnect();
    document.removeEventListener('visibilitychange', this.#look);
    this.clear();
  }

  clear(): void {
    this.#unread.begin();
    this.#endMenu();
    this.#drawnPicture = this.#lastPicture + 1;
    this.#canvas.width = 0;
    // What an empty canvas held before can stay in sight.
    this.#canvas.style.display = 'none';
  }

  /** `pageWidth` is the picture's width in pixels of the page. */
  async draw(picture: Uint8Array, pageWidth: number): Promise<void> {
    this.#lastPicture += 1;
    const number = this.#lastPicture;
    try {
      const image = await createImageBitmap(new Blob([picture as Uint8Array<ArrayBuffer>]));
      // A later one can be unpacked before it.
      if (number < this.#drawnPicture) {
        return;
      }
      this.#drawnPicture = number;
      const { width, height } = image;
      if (this.#canvas.width !== width || this.#canvas.height !== height) {
        this.#canvas.width = width;
        this.#canvas.height = height;
        // One that was taken before the surface changed its size is cut, never stretched.
        this.#canvas.style.width = `${pageWidth}px`;
      }
      this.#context?.drawImage(image, 0, 0);
      if (this.#canvas.style.display === 'none') {
        this.#unread.begin();
        this.#canvas.style.display = 'block';
      }
      image.close();
    } finally {
      this.#listener.drawn();
    }
  }

  /** The device's own picker opens where the page was touched, and each choice goes to the page at once. */
  openPicker({ type, value, min, max, step }: WebField): void {
    const picker = document.createElement('input');
    Object.assign(picker, { type, min, max, step, value });
    picker.tabIndex = -1;
    picker.setAttribute('aria-hidden', 'true');
    picker.style.cssText = this.#field.style.cssText;
    picker.addEventListener('change', () => this.#listener.input({ kind: 'value', value: picker.value }));
    this.#picker?.remove();
    this.#picker = picker;
    this.element.append(picker);
    try {
      picker.showPicker();
    } catch {
      // The touch was too long ago. Keys still work.
    }
  }

  /** People have touched another page to have this one. */
  noteTouch(): void {
    this.#lastTouch = performance.now();
  }

  /** Like `wasTouchedWithin`, but only once for each touch. */
  takeTouchWithin(milliseconds: number): boolean {
    const isNew = this.#lastTouch !== this.#takenTouch;
    this.#takenTouch = this.#lastTouch;
    return isNew && this.wasTouchedWithin(milliseconds);
  }

  wasTouchedWithin(milliseconds: number): boolean {
    return performance.now() - this.#lastTouch <= milliseconds;
  }

  readonly #look = (): void => {
    const { clientWidth: width, clientHeight: height } = this.element;
    const isSeen = !document.hidden && this.isInSight && width > 0 && height > 0;
    const shown = isSeen ? `${width} ${height}` : '';
    if (shown !== this.#shown) {
      if (this.#shown === '') {
        this.#unread.begin(); // Another tab's page can have turned to this one.
      }
      this.#shown = shown;
      if (!isSeen) {
        this.#lastTouch = Number.NEGATIVE_INFINITY; // What people do elsewhere comes after it.
        this.#liftFingers();
      }
      this.#listener.show(isSeen ? { width, height } : null);
    }
  };

  /** Nobody hears of a finger any more that lay on the page when another one came. To this one it would lie there for ever. */
  #liftFingers(): void {
    this.#endMenu();
    if (this.#fingers.size > 0) {
      this.#fingers.clear();
      this.#listener.input({ kind: 'touch', phase: 'cancel', points: [], time: Date.now() });
    }
  }

  #takePointers(): void {
    const { element } = this;
    const place = ({ clientX, clientY }: MouseEvent): Place => {
      const { left, top } = element.getBoundingClientRect();
      return { x: clientX - left, y: clientY - top };
    };
    const touch = (phase: 'start' | 'move' | 'end', event: PointerEvent) => {
      const finger = { id: event.pointerId, ...place(event) };
      this.#fingers.set(finger.id, finger);
      if (phase === 'end') {
        this.#fingers.delete(finger.id);
      }
      const points = phase === 'end' && this.#fingers.size > 0 ? [finger] : [...this.#fingers.values()];
      // A busy phone hears of it late.
      const time = Date.now() - (performance.now() - event.timeStamp);
      this.#listener.input({ kind: 'touch', phase, points, time });
    };
    const mouse = (
      phase: 'press' | 'move' | 'release',
      event: PointerEvent,
      button: 'left' | 'right' = 'left',
    ) => {
      const at = place(event);
      if (phase === 'press') {
        this.#countClick(event.timeStamp, at);
      }
      this.#listener.input({
        kind: 'mouse',
        phase,
        button,
        ...at,
        isPressed: phase !== 'release' && (event.buttons & { left: 1, right: 2 }[button]) !== 0,
        clicks: phase === 'move' ? 0 : this.#lastClick.count,
        modifiers: modifiersOf(event),
      });
    };
    element.addEventListener('pointerdown', (event) => {
      const at = place(event);
      const isSecondTap = event.timeStamp - this.#lastTouch < secondTapMs && this.#isNearAsked(at);
      if (isSecondTap && this.#menu.hasChildNodes()) {
        return;
      }
      // The list of an input method opens beside it.
      this.#field.style.left = `${at.x}px`;
      this.#field.style.top = `${at.y}px`;
      if (this.#field.value !== '') {
        this.#field.blur(); // An input method ends its word where it stands, not where people go on.
      }
      this.#field.focus({ preventScroll: true });
      element.dataset.byKeys = 'false';
      this.#endMenu();
      this.#look(); // The observers are a frame late.
      if (this.#unread.isNext(event.timeStamp)) {
        return;
      }
      if (event.pointerType === 'mouse' && event.button !== 0) {
        if (event.button === 2) {
          mouse('press', event, 'right');
          this.#asked = at;
        }
        return;
      }
      if (event.pointerType !== 'mouse' && this.#fingers.size === 0) {
        this.#asked = at;
      }
      this.#lastTouch = performance.now();
      element.setPointerCapture(event.pointerId);
      if (event.pointerType === 'mouse') {
        mouse('press', event);
      } else {
        touch('start', event);
      }
    });
    element.addEventListener('pointermove', (event) => {
      if (event.pointerType === 'mouse') {
        mouse('move', event);
      } else if (this.#fingers.has(event.pointerId)) {
        touch('move', event);
        if (!this.#isNearAsked(place(event))) {
          this.#endMenu();
        }
      }
    });
    element.addEventListener('pointerup', (event) => {
      if (this.#menu.contains(event.target as Node)) {
        return; // The page has nothing to do with it.
      }
      this.#unread.noteEnd(event.timeStamp);
      this.#lastTouch = performance.now();
      if (this.#fingers.has(event.pointerId)) {
        touch('end', event);
      } else if (event.pointerType === 'mouse' && event.button !== 1) {
        mouse('release', event, event.button === 2 ? 'right' : 'left');
      }
    });
    element.addEventListener('pointercancel', (event) => {
      if (this.#fingers.has(event.pointerId)) {
        this.#liftFingers();
      }
    });
    // It would take the focus from the field.
    element.addEventListener('mousedown', (event) => event.preventDefault());
    // What the browser offers there is for pictures, and for a field that is always empty.
    element.addEventListener('contextmenu', (event) => {
      // A slow press on a button of the app's own menu counts as any other.
      if (!this.#menu.contains(event.target as Node)) {
        event.preventDefault();
      }
    });
    element.addEventListener(
      'wheel',
      (event) => {
        event.preventDefault();
        this.#endMenu();
        if (event.ctrlKey) {
          this.#zoomBy(event.deltaY, place(event));
          return;
        }
        const unit = event.deltaMode === WheelEvent.DOM_DELTA_PIXEL ? 1 : pixelsOfLine;
        const [deltaX, deltaY] = [event.deltaX * unit, event.deltaY * unit];
        this.#listener.input({ kind: 'wheel', ...place(event), deltaX, deltaY });
      },
      { passive: false },
    );
  }

  #isNearAsked({ x, y }: Place): boolean {
    return this.#asked !== null && Math.hypot(x - this.#asked.x, y - this.#asked.y) <= stillPixels;
  }

  #endMenu(): void {
    this.#asked = null;
    this.#menu.replaceChildren();
  }

  /** The page's own menu would show in no picture, and have another clipboard. */
  offer(text: string, canPaste: boolean): void {
    const { clipboard } = this.#listener;
    const menu = this.#menu;
    menu.replaceChildren();
    if (!this.#asked) {
      return;
    }
    if (text) {
      const button = this.#addToMenu('copy', 'Copy', () => {
        this.#lastTouch = Number.NEGATIVE_INFINITY; // What the page copies from now on comes too late.
        const confirm = () => {
          button.textContent = 'Copied';
          setTimeout(() => button.remove(), copiedMs);
        };
        clipboard.writeText(text).then(confirm, () => button.remove());
      });
    }
    if (canPaste) {
      const button = this.#addToMenu('paste', 'Paste', async () => {
        button.style.opacity = '0';
        setTimeout(() => button.remove(), secondTapMs);
        const focus = this.#focusChanges;
        const text = await clipboard.readText();
        // The browser may have to ask people first. An advertisement that takes the focus meanwhile gets nothing.
        if (text && focus === this.#focusChanges) {
          this.#listener.input({ kind: 'paste', text });
        }
      });
    }
    const { x, y } = this.#asked;
    const side = 12 + 44 * menu.childElementCount;
    const top = y < 76 ? y + 36 : y - 68; // It never covers what it is for.
    menu.style.cssText = `position:absolute;left:clamp(${side}px,${x}px,calc(100% - ${side}px));top:${top}px;
      transform:translateX(-50%);display:flex;border-radius:14px;overflow:hidden;box-shadow:0 4px 18px #0006`;
  }

  #addToMenu(name: string, label: string, act: () => void): HTMLElement {
    const button = document.createElement('button');
    button.type = 'button';
    button.tabIndex = -1;
    button.dataset.key = `web_page_${name}`;
    button.textContent = label;
    button.style.cssText = `min-width:88px;height:48px;border:0;background:#1c2230;color:#fff;text-align:center;
      font-size:16px;font-weight:600;pointer-events:none`;
    setTimeout(() => {
      button.style.pointerEvents = 'auto';
    }, menuAimMs);
    button.addEventListener('pointerdown', (event) => event.stopPropagation());
    const take = () => {
      this.#asked = null;
      this.#menu.replaceChildren(button);
      // A second tap that nobody means would press what the page has below it.
      setTimeout(() => {
        button.style.pointerEvents = 'none';
      }, secondTapMs);
      act();
    };
    button.addEventListener('click', take, { once: true });
    this.#menu.append(button);
    return button;
  }

  /** Pages know it as two fingers that part or meet. */
  #zoomBy(delta: number, { x, y }: { readonly x: number; readonly y: number }): void {
    const touch = (phase: 'start' | 'move' | 'end', width: number) =>
      this.#listener.input({
        kind: 'touch',
        phase,
        points: phase === 'end' ? [] : [-0.5, 0.5].map((side, id) => ({ id, x: x + side * width, y })),
        time: Date.now(),
      });
    const width = this.#zoom?.width ?? 100;
    if (this.#zoom) {
      clearTimeout(this.#zoom.timer);
    } else {
      touch('start', width);
    }
    const step = Math.max(-largestZoomStep, Math.min(largestZoomStep, delta));
    const next = width * Math.exp(-step / 100);
    touch('move', next);
    const timer = window.setTimeout(() => {
      this.#zoom = null;
      touch('end', next);
    }, zoomEndMs);
    this.#zoom = { width: next, timer };
  }

  #countClick(time: number, { x, y }: { readonly x: number; readonly y: number }): void {
    const last = this.#lastClick;
    const isSame = time - last.time < doubleClickMs && Math.hypot(x - last.x, y - last.y) < 5;
    this.#lastClick = { time, x, y, count: isSame ? last.count + 1 : 1 };
  }

  #takeKeys(): void {
    const field = this.#field;
    let isEscapeOfPage = false;
    const write = (text: string, kind: 'text' | 'paste' | 'composition') => {
      if (!this.#unread.isNext(performance.now())) {
        this.#hasWritten = true;
        this.#listener.input({ kind, text });
      }
    };
    const insert = (text: string, kind: 'text' | 'paste' = 'text') => {
      field.value = '';
      if (text) {
        write(text, kind);
      }
    };
    let isHeldBack = false;
    field.addEventListener('blur', () => {
      if (this.#fingers.size > 0) {
        field.focus({ preventScroll: true }); // The browser takes it away once a finger has lain there for a while.
      }
    });
    field.addEventListener('focus', ({ relatedTarget: last }) => {
      const { dataset } = this.element;
      // Without a last one it was here before, unless the page is new.
      if (last || !dataset.byKeys) {
        dataset.byKeys = `${usesRealKeys()}`;
      }
    });
    for (const type of ['keydown', 'keyup'] as const) {
      field.addEventListener(type, (event) => {
        // The way back, which belongs to the app whatever a page does. But who has just written mostly wants to put away what
        // the page offers for it, and would lose the text together with the page.
        if (event.key === 'Escape' && !event.isComposing) {
          if (type === 'keydown') {
            isEscapeOfPage = this.#hasWritten && this.isWriting;
            this.#hasWritten = false;
          }
          if (!isEscapeOfPage) {
            return;
          }
        }
        event.stopPropagation();
        this.#endMenu();
        const input = keyInput(event);
        if (input) {
          event.preventDefault();
          if (type === 'keydown') {
            isHeldBack =
              (event.key === 'Enter' || event.key.length === 1) && this.#unread.isNext(event.timeStamp);
          }
          if (isHeldBack) {
            return; // Its end would tell the letter as well.
          }
          this.#lastTouch = performance.now();
          this.#hasWritten ||= event.key.length === 1;
          this.#listener.input(input);
        }
      });
    }
    field.addEventListener('compositionupdate', ({ data }) => write(data, 'composition'));
    field.addEventListener('compositionend', ({ data }) => insert(data));
    field.addEventListener('input', (event) => {
      const { inputType, isComposing } = event as InputEvent;
      if (!isComposing) {
        insert(field.value, inputType === 'insertFromPaste' ? 'paste' : 'text');
      }
    });
  }
}
