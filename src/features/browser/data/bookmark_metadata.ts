import { Value } from '#/toolkit/value';

interface MetadataFields {
  /** The site's own name. */
  readonly name: string;
  readonly description: string;
  readonly iconUrl: string | null;
}

/** What a page says about itself. */
export class BookmarkMetadata extends Value<MetadataFields> {
  static readonly empty = new BookmarkMetadata({ name: '', description: '', iconUrl: null });

  get isEmpty(): boolean {
    return this.name === '' && this.description === '' && this.iconUrl === null;
  }
}
