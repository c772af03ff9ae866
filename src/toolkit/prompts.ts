import type { Cancel } from './cancel';

/** Leads questions to the screen that shows them, while there is one. */
export class Prompts<Prompter> {
  #prompter: Prompter | null = null;

  get prompter(): Prompter | null {
    return this.#prompter;
  }

  /** Gives what takes this prompter back. A later one stays: two screens overlap for a moment. */
  install(prompter: Prompter): Cancel {
    this.#prompter = prompter;
    return () => {
      if (this.#prompter === prompter) {
        this.#prompter = null;
      }
    };
  }
}
