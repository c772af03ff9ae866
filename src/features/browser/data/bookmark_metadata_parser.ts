/*
 * Turns the HTML of a page into a name, a description and an icon address. The text is cut at the
 * end of the head and parsed into a separate document. Meta tags are gathered in a map, from which
 * the texts are picked by preference; icon links are filtered, sized and compared. What is missing
 * becomes an empty string or null.
 */
import { BookmarkMetadata } from './bookmark_metadata';
import { plainText } from './plain_text';

const longestName = 60;
const longestDescription = 160;
/** How large icons are when their links don't say it. */
const usualSize = { touch: 180, plain: 32 };

export const BookmarkMetadataParser = {
  /** Reads the head of a page. Nothing in it runs, and nothing is loaded. */
  parse(html: string, pageUrl: string): BookmarkMetadata {
    const head = new DOMParser().parseFromString(headOf(html), 'text/html');
    const values = metaValues(head);
    // The order of the keys decides, not the order in the page.
    const first = (...keys: readonly string[]) => keys.map((key) => values.get(key)).find(Boolean) ?? '';
    return new BookmarkMetadata({
      name: clip(first('og:site_name', 'application-name'), longestName),
      description: clip(first('description', 'og:description', 'twitter:description'), longestDescription),
      iconUrl: iconOf(head, baseOf(head, pageUrl)),
    });
  },
} as const;

/**
 * Without either tag the whole text is used, as with the bare tags that readLivePageMetadata
 * passes.
 */
function headOf(html: string): string {
  const end = /<\/head/i.exec(html) ?? /<body/i.exec(html);
  return end ? html.slice(0, end.index) : html;
}

function metaValues(head: Document): ReadonlyMap<string, string> {
  const values = new Map<string, string>();
  for (const meta of head.querySelectorAll('meta')) {
    const key = (meta.getAttribute('property') ?? meta.getAttribute('name') ?? '').trim().toLowerCase();
    const value = plainText(meta.getAttribute('content') ?? '');
    // The first tag with visible content wins, so an empty one doesn't block a later one with the
    // same key.
    if (key && value && !values.has(key)) {
      values.set(key, value);
    }
  }
  return values;
}

function clip(text: string, longest: number): string {
  // Spreading splits by code points, so a cut can't halve a surrogate pair. The ellipsis counts:
  // with a limit of 60, 59 characters stay.
  const characters = [...text];
  return characters.length > longest
    ? `${characters
        .slice(0, longest - 1)
        .join('')
        .trimEnd()}…`
    : text;
}

function resolve(address: string, base: string): URL | null {
  return URL.canParse(address, base) ? new URL(address, base) : null;
}

function baseOf(head: Document, pageUrl: string): string {
  const address = head.querySelector('base')?.getAttribute('href')?.trim();
  const base = address ? resolve(address, pageUrl) : null;
  // A base may itself be relative to the page, but must lead to http or https; otherwise the
  // page's address is used.
  return base && /^https?:$/.test(base.protocol) ? base.href : pageUrl;
}

interface Icon {
  readonly url: string;
  readonly isTouch: boolean;
  readonly size: number;
}

/** The largest of those made for home screens, else the largest of all. */
function iconOf(head: Document, base: string): string | null {
  // A refused link gives null, which becomes an empty list and disappears in flatMap.
  const icons = [...head.querySelectorAll('link')].flatMap((link) => iconIn(link, base) ?? []);
  const touch = icons.filter(({ isTouch }) => isTouch);
  // The >= keeps the earlier icon when sizes are equal. Without icons the result is the initial
  // null.
  const best = (touch.length > 0 ? touch : icons).reduce<Icon | null>(
    (best, icon) => (best && best.size >= icon.size ? best : icon),
    null,
  );
  return best?.url ?? null;
}

function iconIn(link: Element, base: string): Icon | null {
  // rel is a list of words: 'shortcut icon' contains 'icon', while 'mask-icon' is a different
  // word.
  const kinds = (link.getAttribute('rel') ?? '').toLowerCase().split(/\s+/);
  const isTouch = kinds.some((kind) => /^apple-touch-icon(-precomposed)?$/.test(kind));
  const address = (link.getAttribute('href') ?? '').trim();
  const isDrawing = /svg/i.test(link.getAttribute('type') ?? '');
  if (!(isTouch || kinds.includes('icon')) || address === '' || isDrawing) {
    return null;
  }
  const url = resolve(address, base);
  // An address that can't be resolved ends here too, since undefined is not 'https:'. The path
  // reveals drawings whose link names no type.
  if (url?.protocol !== 'https:' || /\.svg$/i.test(url.pathname)) {
    return null;
  }
  // '16x16 192X192' gives 16 and 192, of which the larger counts; 'any' gives nothing, and the
  // usual size is taken.
  const sizes = [...(link.getAttribute('sizes') ?? '').matchAll(/(\d+)x\d+/gi)].map(([, width]) =>
    Number(width),
  );
  return {
    url: url.href,
    isTouch,
    size: sizes.length > 0 ? Math.max(...sizes) : usualSize[isTouch ? 'touch' : 'plain'],
  };
}
