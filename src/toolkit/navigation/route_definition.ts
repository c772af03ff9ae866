import type { ReactNode } from 'react';
import type { PathParameters } from './match_path';
import type { PageStyle } from './page_style';
import type { RouteLocation } from './route_location';

/** What a page is built from. */
export interface RouteMatch {
  readonly location: RouteLocation;
  readonly parameters: PathParameters;
  /** Travels with one navigation, in memory only: it never reaches the browser's history or address bar. */
  readonly extra: unknown;
}

export interface PageDefinition {
  /** A colon before a word takes the whole segment as a parameter: "/asset/:assetId". */
  readonly path: string;
  readonly name: string;
  /**
   * A page whose code is loaded when it is first opened answers a promise. Until then the old page stays in sight.
   *
   *     build: () => import('./send_page').then(({ SendPage }) => <SendPage />)
   */
  readonly build: (match: RouteMatch) => ReactNode;
  /** Another location to go to instead, or null to stay. */
  readonly redirect?: (match: RouteMatch) => string | null | Promise<string | null>;
  /** The ordinary push when left out. */
  readonly style?: (match: RouteMatch) => PageStyle;
}

/** Several pages side by side in one frame. One of them shows, the others keep their state. */
export interface ShellDefinition {
  readonly name: string;
  readonly branches: readonly PageDefinition[];
  readonly buildFrame: (frame: ShellFrame) => ReactNode;
}

export interface ShellFrame {
  readonly currentIndex: number;
  readonly select: (index: number) => void;
  /** The branches themselves; they fill the element that this is placed in. */
  readonly view: ReactNode;
}

export type RouteDefinition = PageDefinition | ShellDefinition;
