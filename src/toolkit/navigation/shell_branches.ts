import type { Route } from './route';
import { RouteStack, type StackHost } from './route_stack';
import type { ShellDefinition } from './route_table';

/** The stacks of one shell. A branch that was never shown is still empty. */
export class ShellBranches {
  currentIndex = 0;
  readonly stacks: readonly RouteStack[];

  constructor(
    readonly definition: ShellDefinition,
    host: StackHost,
  ) {
    this.stacks = definition.branches.map(() => new RouteStack(host));
  }

  get top(): Route | null {
    return this.stacks[this.currentIndex]?.top ?? null;
  }

  get routes(): readonly Route[] {
    return this.stacks.flatMap(({ routes }) => routes);
  }
}
