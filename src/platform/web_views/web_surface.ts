import { keyInput, modifiersOf } from './key_input';
import type { WebField, WebInput, WebViewSize } from './web_views_host';

export interface WebSurfaceListener {
  /** Null while nobody can see it. */
  show(size: WebViewSize | null): void;
  drawn(): void;
  input(input: WebInput): void;
}

const pixelsOfLine = 16;
const doubleClickMs = 500;
/** A wheel turns in steps, and a pinch on a trackpad comes as many small ones. */
const largestZoomStep = 25;
const zoomEndMs = 200;

/** Draws the pictures of a page, and tells what fingers, mouse and keys do on them. */
export class WebSurface {
  readonly element = document.createElement('div');
  readonly #listener: WebSurfaceListener;
  readonly #canvas = document.createElement('canvas');
  readonly #context = this.#canvas.getContext('2d', { alpha: false, desynchronized: true });
  /** Takes the keys: so an input method works here as in any other field. */
  readonly #field = document.createElement('textarea');
  readonly #fingers = new Map<number, { readonly id: number; readonly x: number; readonly y: number }>();
  readonly #sight = new IntersectionObserver(() => this.#look());
  readonly #room = new ResizeObserver(() => this.#look());
  #picker: HTMLInputElement | null = null;
  #shown = '';
  #lastPicture = 0;
  #drawnPicture = 0;
  #lastTouch = Number.NEGATIVE_INFINITY;
  #takenTouch = Number.NEGATIVE_INFINITY;
  #zoom: { width: number; timer: number } | null = null;
  /** Whether the page's own focus is on a text. Then the menu of the field here opens, by which people paste. */
  isWriting = false;
  #lastClick = { time: Number.NEGATIVE_INFINITY, x: 0, y: 0, count: 0 };

  constructor(listener: WebSurfaceListener) {
    this.#listener = listener;
    const { element } = this;
    element.dataset.key = 'web_page';
    element.style.cssText =
      'position:relative;overflow:hidden;width:100%;height:100%;touch-action:none;user-select:none;background:#fff';
    this.#canvas.style.display = 'none';
    this.#field.style.cssText =
      'position:absolute;width:1px;height:1em;padding:0;border:0;opacity:0;resize:none;pointer-events:none;font-size:16px';
    this.#field.autocapitalize = 'off';
    this.#field.spellcheck = false;
    this.#field.setAttribute('autocomplete', 'off');
    this.#field.setAttribute('aria-label', 'Web page');
    element.append(this.#canvas, this.#field);
    this.#takePointers();
    this.#takeKeys();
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
      this.#canvas.style.display = 'block';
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
    const isSeen = !document.hidden && this.element.checkVisibility() && width > 0 && height > 0;
    const shown = isSeen ? `${width} ${height}` : '';
    if (shown !== this.#shown) {
      this.#shown = shown;
      this.#listener.show(isSeen ? { width, height } : null);
    }
  };

  #takePointers(): void {
    const { element } = this;
    const place = ({ clientX, clientY }: MouseEvent) => {
      const { left, top } = element.getBoundingClientRect();
      return { x: clientX - left, y: clientY - top };
    };
    const touch = (phase: 'start' | 'move' | 'end' | 'cancel', event: PointerEvent) => {
      if (phase === 'start' || phase === 'move') {
        this.#fingers.set(event.pointerId, { id: event.pointerId, ...place(event) });
      } else {
        this.#fingers.delete(event.pointerId);
      }
      const points = [...this.#fingers.values()];
      this.#listener.input({
        kind: 'touch',
        phase: points.length > 0 && phase !== 'start' ? 'move' : phase,
        points,
      });
    };
    const mouse = (phase: 'press' | 'move' | 'release', event: PointerEvent) => {
      const at = place(event);
      if (phase === 'press') {
        this.#countClick(event.timeStamp, at);
      }
      this.#listener.input({
        kind: 'mouse',
        phase,
        ...at,
        isPressed: phase !== 'release' && (event.buttons & 1) === 1,
        clicks: phase === 'move' ? 0 : this.#lastClick.count,
        modifiers: modifiersOf(event),
      });
    };
    element.addEventListener('pointerdown', (event) => {
      // The list of an input method opens beside it, and its menu where it lies.
      const { x, y } = place(event);
      this.#field.style.left = `${x}px`;
      this.#field.style.top = `${y}px`;
      this.#field.style.pointerEvents = this.isWriting ? 'auto' : 'none';
      this.#field.focus({ preventScroll: true });
      if (event.pointerType === 'mouse' && event.button !== 0) {
        return;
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
      }
    });
    element.addEventListener('pointerup', (event) => {
      this.#lastTouch = performance.now();
      if (event.pointerType !== 'mouse') {
        touch('end', event);
      } else if (event.button === 0) {
        mouse('release', event);
      }
    });
    element.addEventListener('pointercancel', (event) => {
      if (this.#fingers.has(event.pointerId)) {
        touch('cancel', event);
      }
    });
    // It would take the focus from the field.
    element.addEventListener('mousedown', (event) => event.preventDefault());
    element.addEventListener('contextmenu', (event) => {
      if (event.target !== this.#field) {
        event.preventDefault();
      }
    });
    element.addEventListener(
      'wheel',
      (event) => {
        event.preventDefault();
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

  /** Pages know it as two fingers that part or meet. */
  #zoomBy(delta: number, { x, y }: { readonly x: number; readonly y: number }): void {
    const touch = (phase: 'start' | 'move' | 'end', width: number) =>
      this.#listener.input({
        kind: 'touch',
        phase,
        points: phase === 'end' ? [] : [-0.5, 0.5].map((side, id) => ({ id, x: x + side * width, y })),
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
    const insert = (text: string) => {
      field.value = '';
      if (text) {
        this.#listener.input({ kind: 'text', text });
      }
    };
    for (const type of ['keydown', 'keyup'] as const) {
      field.addEventListener(type, (event) => {
        // The way back, which belongs to the app whatever a page does.
        if (event.key === 'Escape' && !event.isComposing) {
          return;
        }
        event.stopPropagation();
        const input = keyInput(event);
        if (input) {
          event.preventDefault();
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
      if (!(event as InputEvent).isComposing) {
        insert(field.value);
      }
    });
  }
}
