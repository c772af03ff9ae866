import { keyInput, modifiersOf } from './key_input';
import { UnreadPresses } from './unread_presses';
import type { WebField, WebInput, WebViewSize } from './web_views_host';

export interface WebSurfaceListener {
  /** Null while nobody can see it. */
  show(size: WebViewSize | null): void;
  drawn(): void;
  input(input: WebInput): void;
  /** Null when there is no text, or the app may not see it. */
  readClipboard(): Promise<string | null>;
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
/** A finger that lies still for so long, or the right button of a mouse, asks to paste. By then the page has its focus there. */
const pastePressMs = { touch: 650, mouse: 150 };
const stillPixels = 10;
/** A page could have people tap where the button to paste is about to come. Nobody means it before. */
const pasteAimMs = 400;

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
  /** Where somebody presses, or has pressed last, to paste. */
  #pasting: { readonly place: Place; readonly timer: number; button: HTMLElement | null } | null = null;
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
    element.append(this.#canvas, this.#field);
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
      this.#pasting?.button?.remove();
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

  end(): void {
    this.#sight.disconnect();
    this.#room.disconnect();
    document.removeEventListener('visibilitychange', this.#look);
    this.clear();
  }

  clear(): void {
    this.#unread.begin();
    this.#endPasting();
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
    this.#endPasting();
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
      // The list of an input method opens beside it.
      const at = place(event);
      this.#field.style.left = `${at.x}px`;
      this.#field.style.top = `${at.y}px`;
      this.#field.focus({ preventScroll: true });
      this.#endPasting();
      this.#look(); // The observers are a frame late.
      if (this.#unread.isNext(event.timeStamp)) {
        return;
      }
      if (event.pointerType === 'mouse' && event.button !== 0) {
        if (event.button === 2) {
          mouse('press', event, 'right');
          this.#beginPasting(at, pastePressMs.mouse);
        }
        return;
      }
      if (event.pointerType !== 'mouse' && this.#fingers.size === 0) {
        this.#beginPasting(at, pastePressMs.touch);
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
        const { x, y } = place(event);
        const start = this.#pasting?.place;
        if (start && Math.hypot(x - start.x, y - start.y) > stillPixels) {
          this.#endPasting();
        }
      }
    });
    element.addEventListener('pointerup', (event) => {
      this.#lastTouch = performance.now();
      if (this.#fingers.has(event.pointerId)) {
        touch('end', event);
        if (!this.#pasting?.button) {
          this.#endPasting(); // It was a tap.
        }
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
    element.addEventListener('contextmenu', (event) => event.preventDefault());
    element.addEventListener(
      'wheel',
      (event) => {
        event.preventDefault();
        this.#endPasting();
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

  #beginPasting(place: Place, pressMs: number): void {
    const timer = window.setTimeout(() => {
      if (this.isWriting && this.#pasting) {
        this.#pasting.button = this.#offerToPaste(place);
      }
    }, pressMs);
    this.#pasting = { place, timer, button: null };
  }

  #endPasting(): void {
    clearTimeout(this.#pasting?.timer);
    this.#pasting?.button?.remove();
    this.#pasting = null;
  }

  /** The page's own menu for that would show in no picture, and have another clipboard. */
  #offerToPaste({ x, y }: Place): HTMLElement {
    const button = document.createElement('button');
    button.type = 'button';
    button.tabIndex = -1;
    button.dataset.key = 'web_page_paste';
    button.textContent = 'Paste';
    button.style.cssText = `position:absolute;left:clamp(56px,${x}px,calc(100% - 56px));top:max(8px,${y - 68}px);
      transform:translateX(-50%);min-width:88px;height:48px;border:0;border-radius:14px;background:#1c2230;color:#fff;
      font-size:16px;font-weight:600;box-shadow:0 4px 18px #0006;pointer-events:none`;
    setTimeout(() => {
      button.style.pointerEvents = 'auto';
    }, pasteAimMs);
    button.addEventListener('pointerdown', (event) => event.stopPropagation());
    button.addEventListener('click', async () => {
      this.#endPasting();
      const text = await this.#listener.readClipboard();
      if (text) {
        this.#listener.input({ kind: 'paste', text });
      }
    });
    this.element.append(button);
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
    const insert = (text: string, kind: 'text' | 'paste' = 'text') => {
      field.value = '';
      if (text) {
        this.#listener.input({ kind, text });
      }
    };
    for (const type of ['keydown', 'keyup'] as const) {
      field.addEventListener(type, (event) => {
        // The way back, which belongs to the app whatever a page does.
        if (event.key === 'Escape' && !event.isComposing) {
          return;
        }
        event.stopPropagation();
        this.#endPasting();
        const input = keyInput(event);
        if (input) {
          event.preventDefault();
          const isPress = type === 'keydown' && /^(Enter| )$/.test(event.key);
          if (isPress && this.#unread.isNext(event.timeStamp)) {
            return;
          }
          this.#lastTouch = performance.now();
          this.#listener.input(input);
        }
      });
    }
    field.addEventListener('compositionupdate', ({ data }) =>
      this.#listener.input({ kind: 'composition', text: data }),
    );
    field.addEventListener('compositionend', ({ data }) => insert(data));
    field.addEventListener('input', (event) => {
      const { inputType, isComposing } = event as InputEvent;
      if (!isComposing) {
        insert(field.value, inputType === 'insertFromPaste' ? 'paste' : 'text');
      }
    });
  }
}
