/** The page of one web view, as long as it asks for the camera: whatever happens to it meanwhile voids the question. */
export class CaptureWindow {
  /** Of the document that was seen there last. */
  url = '';
  #generation = 0;

  get generation(): number {
    return this.#generation;
  }

  invalidate(): void {
    this.#generation += 1;
  }

  /** Also when a page only changes its own address. */
  note(url: string): void {
    if (url !== this.url) {
      this.url = url;
      this.invalidate();
    }
  }
}
