import type { Clipboard } from '../clipboard/clipboard';
import type { ShareRequest, ShareSheet } from './share_sheet';

export class WebShareSheet implements ShareSheet {
  readonly #clipboard: Clipboard;

  constructor(clipboard: Clipboard) {
    this.#clipboard = clipboard;
  }

  async share({ text, subject }: ShareRequest): Promise<'shared' | 'dismissed' | 'copied'> {
    // Browsers on Linux, and older ones elsewhere, have no share sheet.
    if (!('share' in navigator)) {
      await this.#clipboard.writeText(text);
      return 'copied';
    }
    try {
      await navigator.share({ text, title: subject });
      return 'shared';
    } catch (error) {
      if (error instanceof DOMException && error.name === 'AbortError') {
        return 'dismissed';
      }
      throw error;
    }
  }
}
