import type { ReactNode } from 'react';
import type { PageStyle } from './page_style';
import { type PathParameters, PathPattern } from './path_pattern';
import type { RouteLocation } from './route_location';

/** What a page is built from. */
export interface RouteMatch {
  readonly location: RouteLocation;
  readonly parameters: PathParameters;
  /** Travels with one navigation, in memory only: it never reaches the browser's history or address bar. */
  readonly extra: unknown;
}

/** Another location to go to instead, or null to stay. */
export type Redirect = (match: RouteMatch) => string | null | Promise<string | null>;

export interface PageDefinition {
  readonly path: string;
  readonly name: string;
  readonly build: (match: RouteMatch) => ReactNode;
  readonly redirect?: Redirect;
  /** The ordinary push when left out. */
  readonly style?: (match: RouteMatch) => PageStyle;
  /** Going to the location that already shows makes a new page instead of keeping the one there is. */
  readonly alwaysNew?: boolean;
}

/** What a shell draws its frame from. */
export interface ShellFrame {
  readonly currentIndex: number;
  /** Shows a branch as it was left; the current branch returns to its first page. */
  readonly select: (index: number) => void;
  /** The branches themselves; place it where the current one belongs. */
  readonly view: ReactNode;
}

/** Several stacks of pages side by side, of which one shows. */
export interface ShellDefinition {
  readonly name: string;
  readonly build: (frame: ShellFrame) => ReactNode;
  readonly branches: readonly BranchDefinition[];
}

/** The first page is the one that a branch starts with; its path has no parameters. */
export type BranchDefinition = readonly [PageDefinition, ...PageDefinition[]];

export interface BranchPlace {
  readonly shell: ShellDefinition;
  readonly index: number;
}

export interface RouteHit {
  readonly page: PageDefinition;
  readonly branch: BranchPlace | null;
  readonly parameters: PathParameters;
}

interface TableRow extends Omit<RouteHit, 'parameters'> {
  readonly pattern: PathPattern;
}

export class RouteTable {
  private readonly rows: readonly TableRow[];

  constructor(definitions: readonly (PageDefinition | ShellDefinition)[]) {
    const row = (page: PageDefinition, branch: BranchPlace | null): TableRow => ({
      page,
      branch,
      pattern: new PathPattern(page.path),
    });
    this.rows = definitions.flatMap((definition) =>
      'branches' in definition
        ? definition.branches.flatMap((pages, index) =>
            pages.map((page) => row(page, { shell: definition, index })),
          )
        : [row(definition, null)],
    );
  }

  /** The first definition that fits, or null for an unknown location. */
  find(location: RouteLocation): RouteHit | null {
    for (const { page, branch, pattern } of this.rows) {
      const parameters = pattern.match(location.path);
      if (parameters) {
        return { page, branch, parameters };
      }
    }
    return null;
  }
}
