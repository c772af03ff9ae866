export interface SheetOptions {
  /** What a screen reader announces. */
  readonly label: string;
  /** Whether a tap outside closes it; true when left out. A system back closes it in any case. */
  readonly dismissible?: boolean;
  /** True when left out. */
  readonly draggable?: boolean;
  readonly dragHandle?: boolean;
  /** Largest share of the screen's height; the safe area above stays free in any case. */
  readonly maxHeight?: number;
  /** Makes the sheet as high as the user drags it, whatever it holds. */
  readonly sizes?: SheetSizes;
  /** No panel of its own: the content draws it. */
  readonly transparent?: boolean;
  /** Nobody may have expected it: it takes no press that was meant for what it covers. */
  readonly opensByItself?: boolean;
}

/** Shares of the screen's height. Dragged below `min`, the sheet closes. */
export interface SheetSizes {
  readonly initial: number;
  readonly min: number;
  readonly max: number;
}
