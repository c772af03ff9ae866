import type { Route } from './route';
import type { ShellDefinition } from './route_definition';

/** The pages in a shell. One that was never shown isn't there yet. */
export class Shell {
  currentIndex = 0;
  readonly pages: (Route | null)[];

  constructor(readonly definition: ShellDefinition) {
    this.pages = definition.branches.map(() => null);
  }

  get current(): Route | null {
    return this.pages[this.currentIndex] ?? null;
  }
}
