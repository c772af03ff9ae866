import { AppLogger } from '#/core/utils/logger';
import libraryUrl from '/node_modules/tronweb/dist/TronWeb.js?url';

/** The name under which pages are given the library. The provider's script takes it away from there. */
export const tronWebName = '__twTronWeb';

/** TronWeb, which web apps of Tron expect of a wallet. It is a megabyte, so it is loaded when a page can need it. */
export class TronWebBundle {
  #script: string | null = null;
  #loading: Promise<void> | null = null;

  /** The same for all tabs. Null until it is loaded. */
  get script(): string | null {
    return this.#script;
  }

  /** Also resolves when it could not be read; the next call tries again. */
  load(): Promise<void> {
    this.#loading ??= this.#read();
    return this.#loading;
  }

  async #read(): Promise<void> {
    try {
      const response = await fetch(libraryUrl);
      if (!response.ok) {
        throw new Error(`The answer was ${response.status}`);
      }
      this.#script = tronWebScript(await response.text());
    } catch (error) {
      AppLogger.e('TronWeb could not be loaded', error);
      this.#loading = null;
    }
  }
}

/**
 * Leaves it to the provider's script to run the library: most pages never connect, and it takes a while. With `module` in
 * sight it gives its class to that script, and leaves the page's own `TronWeb` alone.
 */
export function tronWebScript(library: string): string {
  return `window.${tronWebName} = (module) => {
const { exports } = module;
${library}
return module.exports.TronWeb;
};`;
}
