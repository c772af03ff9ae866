import type { Clipboard } from './clipboard';
import { mayReadUnasked } from './may_read_unasked';

/** Of what was copied last in the app. It may have ended since. */
const writtenKey = 'copied';
/** There while that is still to be taken back. */
const owedKey = 'copied_to_take_back';

export class WebClipboard implements Clipboard {
  constructor() {
    if (localStorage.getItem(owedKey) !== null) {
      void this.takeBack().catch(() => {});
    }
    // People also select a text and copy it themselves. It lies there right after the event. Where nothing is selected, what
    // lies there stays, and can be from elsewhere.
    for (const kind of ['copy', 'cut']) {
      document.addEventListener(kind, () => {
        if (String(getSelection())) {
          setTimeout(() => this.#noteCopied().catch(() => {}));
        }
      });
    }
  }

  async writeText(text: string): Promise<void> {
    await navigator.clipboard.writeText(text);
    await noteWritten(text);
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
    const written = localStorage.getItem(writtenKey);
    if (written === null || !(await mayReadUnasked())) {
      return;
    }
    try {
      const found = await navigator.clipboard.readText();
      if (found !== '' && (await markOf(found)) === written) {
        await this.writeText('');
      }
      localStorage.removeItem(owedKey);
    } catch (error) {
      if (document.hasFocus()) {
        throw error;
      }
      // Browsers let nobody look from behind another window. Who comes back from there could still paste it, also after a new
      // start of the app.
      localStorage.setItem(owedKey, '');
      addEventListener('focus', () => void this.takeBack().catch(() => {}), { once: true });
    }
  }

  async #noteCopied(): Promise<void> {
    const text = (await mayReadUnasked()) ? await this.readText() : null;
    if (text !== null) {
      await noteWritten(text);
    }
  }
}

/** What was there before has gone, and nobody owes it any more. */
async function noteWritten(text: string): Promise<void> {
  localStorage.removeItem(owedKey);
  localStorage.setItem(writtenKey, await markOf(text));
}

/** Two bytes of its hash: enough to know the text again, and nothing to find out a secret by. */
async function markOf(text: string): Promise<string> {
  const hash = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(text));
  return new Uint8Array(hash).slice(0, 2).join();
}
