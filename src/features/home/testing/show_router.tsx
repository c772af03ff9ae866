import type { Router } from '#/toolkit/navigation/router';
import { showPages } from '#/toolkit/navigation/testing/show_pages';

/** Draws an app of empty pages that stands at its home, for sheets to open over. */
export function showRouter(...furtherPaths: string[]): Router {
  return showPages(Object.fromEntries(['/', ...furtherPaths].map((path) => [path, () => null])));
}
