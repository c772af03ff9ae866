import type { Clipboard } from './clipboard';

export class WebClipboard implements Clipboard {
  writeText(text: string): Promise<void> {
    return navigator.clipboard.writeText(text);
  }

  async readText(): Promise<string | null> {
    try {
      return (await navigator.clipboard.readText()) || null;
    } catch (error) {
      if (error instanceof DOMException && error.name === 'NotAllowedError') {
        return null;
      }
      throw error;
    }
  }
}
