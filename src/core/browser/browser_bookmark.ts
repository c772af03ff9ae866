import { Value } from '#/toolkit/value';
import { JsonRecord } from '../utils/json_record';
import { BrowserUrl } from './browser_url';

interface BookmarkFields {
  readonly id: string;
  readonly name: string;
  readonly url: string;
  readonly description: string;
  /** The name of a picture that the app ships. */
  readonly iconAsset: string | null;
  /** The address of the site's own. */
  readonly iconUrl: string | null;
  /** One of the web apps that the app suggests, perhaps under another name. */
  readonly curated: boolean;
  /** Milliseconds since 1970; 0 for those that the app suggests. */
  readonly createdAt: number;
}

export class BrowserBookmark extends Value<BookmarkFields> {
  /** Throws a `FormatException` for anything else. */
  static fromJson(json: unknown): BrowserBookmark {
    const record = new JsonRecord(json);
    return new BrowserBookmark({
      id: record.text('id'),
      name: record.text('name'),
      url: record.text('url'),
      description: record.textOrNull('description') ?? '',
      iconAsset: record.textOrNull('iconAsset'),
      iconUrl: record.textOrNull('iconUrl'),
      curated: record.flagOrNull('curated') ?? false,
      createdAt: record.integerOrNull('createdAt') ?? 0,
    });
  }

  get host(): string {
    return URL.canParse(this.url) ? BrowserUrl.hostOf(this.url).replace(/^www\./, '') : '';
  }

  /** Where sites keep an icon that their pages don't name. */
  get faviconUrl(): string | null {
    const url = URL.canParse(this.url) ? new URL(this.url) : null;
    return url?.host ? `${url.protocol}//${url.host}/favicon.ico` : null;
  }

  /** Without what says nothing. */
  toJSON(): object {
    const { id, name, url, description, iconAsset, iconUrl, curated, createdAt } = this;
    return {
      id,
      name,
      url,
      description: description || undefined,
      iconAsset: iconAsset ?? undefined,
      iconUrl: iconUrl ?? undefined,
      curated: curated || undefined,
      createdAt: createdAt || undefined,
    };
  }
}
