/*
 * Asks a page that is already open for the tags of its head and parses them like a fetched page. A
 * late, failed or empty answer gives null instead of an error.
 */
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { withTimeLimit } from '#/toolkit/timers';
import type { BookmarkMetadata } from './bookmark_metadata';
import { BookmarkMetadataParser } from './bookmark_metadata_parser';

const limitMs = 1_000;
const longestText = 65_536;

/**
 * Runs inside the page, so the limit is written into its text. It stops before a tag that would
 * exceed it, which keeps every tag whole.
 */
const script = `(() => {
  let text = '';
  for (const part of document.head?.querySelectorAll('meta, link[rel], base[href]') ?? []) {
    if (text.length + part.outerHTML.length > ${longestText}) {
      break;
    }
    text += part.outerHTML;
  }
  return text;
})()`;

/** What an open page says about itself, or null. `evaluate` runs a script in it. */
export async function readLivePageMetadata(
  evaluate: (script: string) => Promise<unknown>,
  pageUrl: string,
): Promise<BookmarkMetadata | null> {
  try {
    const text = await withTimeLimit(evaluate(script), limitMs, () => {
      throw new DOMException('no answer', 'TimeoutError');
    });
    if (typeof text !== 'string' || text === '') {
      return null;
    }
    // Cut once more, since the answer comes from the page's side.
    const metadata = BookmarkMetadataParser.parse(text.slice(0, longestText), pageUrl);
    return metadata.isEmpty ? null : metadata;
  } catch (error) {
    AppLogger.d(`Live page metadata unavailable (${errorType(error)})`);
    return null;
  }
}
