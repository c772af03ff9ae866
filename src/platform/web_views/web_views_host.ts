import type { WebListEntry, WebViewState, WebWindow } from './web_views';

/**
 * The page names its views by numbers, so that nothing has to wait until one is open. Windows that pages open are views
 * too; the host names them, below zero.
 */
export interface WebViewsHost {
  /** A script that views name by this number. A library of a megabyte goes over once, and not with each view. */
  keepScript(number: number, script: string): Promise<void>;
  /** Starts what shows pages, if a view follows soon. With the scale of that. */
  prepare(scale: number): Promise<void>;
  open(view: number, options: HostWebViewOptions): Promise<void>;
  load(view: number, url: string): Promise<void>;
  go(view: number, where: 'back' | 'forward' | 'again' | 'nowhere'): Promise<void>;
  /** In a document, or without one in the page that is shown. */
  evaluate(view: number, document: number | null, script: string): Promise<unknown>;
  /** Null while the view is out of sight: it gives no pictures then. */
  show(view: number, size: WebViewSize | null): Promise<void>;
  /** The last picture is drawn, and the next one may come. */
  drawn(view: number): Promise<void>;
  input(view: number, input: WebInput): Promise<void>;
  /** Answers a question that an event asked. */
  answer(view: number, question: number, answer: WebAnswer): Promise<void>;
  close(view: number): Promise<void>;
  clear(): Promise<void>;
}

export interface HostWebViewOptions {
  readonly url: string;
  readonly scripts: readonly number[];
  /** Pixels of a picture for each pixel of the page's own. */
  readonly scale: number;
  /** Whether its pages ask for the camera. Others are refused by the browser. */
  readonly hasCamera: boolean;
}

export interface WebViewSize {
  readonly width: number;
  readonly height: number;
}

interface Point {
  readonly x: number;
  readonly y: number;
}

/** Modifiers are the sum of Alt 1, Ctrl 2, Meta 4, Shift 8. */
export type WebInput =
  | {
      readonly kind: 'touch';
      readonly phase: 'start' | 'move' | 'end' | 'cancel';
      /** All that lie on the surface. With "end" the one that goes before the others; none when all go, or are cancelled. */
      readonly points: readonly (Point & { readonly id: number })[];
      /** When the fingers did it, in milliseconds since 1970: how fast they were says how far the page goes on by itself. */
      readonly time: number;
    }
  | (Point & {
      readonly kind: 'mouse';
      readonly phase: 'press' | 'move' | 'release';
      readonly button: 'left' | 'right';
      readonly isPressed: boolean;
      readonly clicks: number;
      readonly modifiers: number;
    })
  | (Point & { readonly kind: 'wheel'; readonly deltaX: number; readonly deltaY: number })
  | {
      readonly kind: 'key';
      readonly isDown: boolean;
      readonly key: string;
      readonly code: string;
      readonly keyCode: number;
      readonly modifiers: number;
      readonly isRepeat: boolean;
      /** What the key writes; empty if nothing. */
      readonly text: string;
      /** What it does to the text of a field, such as "copy". */
      readonly command: string;
    }
  /** What was chosen for the field that an event told of. */
  | { readonly kind: 'value'; readonly value: string }
  /** What an input method has so far. */
  | { readonly kind: 'composition'; readonly text: string }
  | { readonly kind: 'text'; readonly text: string }
  | { readonly kind: 'paste'; readonly text: string };

/** A field for a date, a time or a colour, with what it says about itself in HTML. */
export interface WebField {
  readonly type: string;
  readonly value: string;
  readonly min: string;
  readonly max: string;
  readonly step: string;
}

export type WebAnswer = string | number | boolean | null | readonly WebFile[];

export interface WebFile {
  readonly name: string;
  readonly bytes: Uint8Array;
}

export type WebWindowFacts = Omit<WebWindow, 'show'>;

export interface HostDocument {
  readonly number: number;
  readonly origin: string | null;
  readonly isMainFrame: boolean;
}

/** Those with a `question` wait for its answer. */
export type WebViewEvent =
  | { readonly kind: 'picture'; readonly bytes: Uint8Array; readonly width: number }
  /** Another site's page has come, and shows nothing yet. */
  | { readonly kind: 'blank' }
  /** Another page has come, also of the same site. */
  | { readonly kind: 'arrived' }
  | { readonly kind: 'state'; readonly state: WebViewState }
  | {
      readonly kind: 'call';
      readonly question: number;
      readonly document: HostDocument;
      readonly name: string;
      /** JSON, as the page wrote it. */
      readonly values: string;
    }
  | { readonly kind: 'documentEnded'; readonly document: number }
  | {
      readonly kind: 'navigation';
      readonly question: number;
      readonly url: string;
      readonly isMainFrame: boolean;
      readonly isForm: boolean;
      readonly isRepeated: boolean;
    }
  /** A link led to no page, but to something that would be saved. */
  | { readonly kind: 'file' }
  | { readonly kind: 'newWindow'; readonly url: string }
  /** A view from now on, until it is closed. */
  | ({ readonly kind: 'window'; readonly view: number } & WebWindowFacts)
  /** Another page wants people to see this one. */
  | { readonly kind: 'front' }
  /** The page has closed its window. */
  | { readonly kind: 'closed' }
  | {
      readonly kind: 'capture';
      readonly question: number;
      readonly document: HostDocument;
      readonly pageOrigin: string | null;
      readonly resources: readonly ('camera' | 'microphone')[];
    }
  | {
      readonly kind: 'dialog';
      readonly question: number;
      readonly type: 'alert' | 'confirm' | 'prompt';
      readonly message: string;
      readonly defaultText: string;
    }
  | {
      readonly kind: 'list';
      readonly question: number;
      readonly document: HostDocument;
      readonly entries: readonly WebListEntry[];
    }
  | {
      readonly kind: 'files';
      readonly question: number;
      readonly accept: string;
      readonly isMultiple: boolean;
    }
  /** Somebody touched a field whose picker shows in no picture. */
  | { readonly kind: 'field'; readonly field: WebField }
  /** Whether people write into the page now. */
  | { readonly kind: 'focus'; readonly isText: boolean }
  /** A finger or the right button asks what can be done there: copy this text, or paste. Neither takes the menu away. */
  | { readonly kind: 'menu'; readonly text: string; readonly canPaste: boolean }
  /** Nobody waits for this answer any more. */
  | { readonly kind: 'withdrawn'; readonly question: number }
  | { readonly kind: 'copied'; readonly text: string };

export interface WebViewsHostEvents {
  'webViews.event': [view: number, event: WebViewEvent];
}
