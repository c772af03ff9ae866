import type { ShellDefinition } from './route_definition';

/** The pages in a shell. One that was never shown isn't there yet. */
export class Shell<Page> {
  currentIndex = 0;
  readonly pages: (Page | null)[];

  constructor(readonly definition: ShellDefinition) {
    this.pages = definition.branches.map(() => null);
  }

  get current(): Page | null {
    return this.pages[this.currentIndex] ?? null;
  }
}
