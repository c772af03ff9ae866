/**
 * Current browsers answer a promise where they scroll, and the compiler's own list doesn't say so yet. With this one it
 * refuses an effect that hands such an answer to React, which would call it as a function and end the app.
 */
interface Element {
  scroll(...place: [options?: ScrollToOptions] | [x: number, y: number]): Promise<void>;
  scrollBy(...way: [options?: ScrollToOptions] | [x: number, y: number]): Promise<void>;
  scrollIntoView(options?: boolean | ScrollIntoViewOptions): Promise<void>;
  scrollTo(...place: [options?: ScrollToOptions] | [x: number, y: number]): Promise<void>;
}

interface Window {
  scroll(...place: [options?: ScrollToOptions] | [x: number, y: number]): Promise<void>;
  scrollBy(...way: [options?: ScrollToOptions] | [x: number, y: number]): Promise<void>;
  scrollTo(...place: [options?: ScrollToOptions] | [x: number, y: number]): Promise<void>;
}
