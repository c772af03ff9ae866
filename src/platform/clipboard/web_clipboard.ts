import type { Clipboard } from './clipboard';
import { mayReadUnasked } from './may_read_unasked';

export class WebClipboard implements Clipboard {
  /** The hash of what the app wrote last, which can be a secret. */
  #written: string | null = null;

  async writeText(text: string): Promise<void> {
    await navigator.clipboard.writeText(text);
    this.#written = await hashOf(text);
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

  async takeBack(): Promise<void> {
    const written = this.#written;
    if (written === null || !(await mayReadUnasked())) {
      return;
    }
    const found = await this.readText();
    if (found !== null && (await hashOf(found)) === written) {
      await this.writeText('');
    }
  }
}

async function hashOf(text: string): Promise<string> {
  const hash = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(text));
  return String.fromCharCode(...new Uint8Array(hash));
}
