export interface TextVariation {
  readonly weight?: number | string;
  readonly fontSize?: number;
}

let shared: OffscreenCanvasRenderingContext2D | null = null;

/** Tells how wide a text is on one line in the style of an element. It needs no layout, so it is cheap to ask. */
export class TextRuler {
  /** In pixels, the person's text size included. */
  readonly fontSize: number;
  readonly letterSpacing: number;
  /** The person's text size, 1 where it is the usual one. */
  readonly textScale: number;
  readonly #weight: string;
  readonly #font: (weight: number | string, size: number) => string;

  constructor(element: Element) {
    const { fontStyle, fontWeight, fontSize, fontFamily, letterSpacing } = getComputedStyle(element);
    this.fontSize = Number.parseFloat(fontSize);
    this.letterSpacing = Number.parseFloat(letterSpacing) || 0;
    this.textScale = Number.parseFloat(getComputedStyle(document.documentElement).fontSize) / 16;
    this.#weight = fontWeight;
    this.#font = (weight, size) => `${fontStyle} ${weight} ${size}px ${fontFamily}`;
  }

  widthOf(text: string, { weight = this.#weight, fontSize = this.fontSize }: TextVariation = {}): number {
    shared ??= new OffscreenCanvas(1, 1).getContext('2d');
    if (!shared) {
      throw new Error('The browser gives no canvas to measure text with');
    }
    shared.font = this.#font(weight, fontSize);
    shared.letterSpacing = `${this.letterSpacing}px`;
    shared.textRendering = 'geometricPrecision';
    return shared.measureText(text).width;
  }
}
