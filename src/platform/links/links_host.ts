/*
 * The host's side of opening links has the same shape as `LinkOpener`, so it needs no adapter.
 */
import type { LinkOpener } from './link_opener';

export type LinksHost = LinkOpener;
