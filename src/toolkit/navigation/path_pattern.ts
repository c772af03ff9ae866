export type PathParameters = Readonly<Record<string, string>>;

/** A path such as "/asset/:assetId": a colon before a word takes the whole segment as a parameter. */
export class PathPattern {
  private readonly segments: readonly string[];

  constructor(pattern: string) {
    this.segments = pattern.split('/');
  }

  /** The decoded parameters, or null when the path is another one. */
  match(path: string): PathParameters | null {
    const given = path.split('/');
    if (given.length !== this.segments.length) {
      return null;
    }
    const parameters: Record<string, string> = {};
    for (const [index, segment] of this.segments.entries()) {
      const value = given[index] ?? '';
      if (segment.startsWith(':') && value !== '') {
        parameters[segment.slice(1)] = decodeSegment(value);
      } else if (segment !== value) {
        return null;
      }
    }
    return parameters;
  }
}

/** A value that is no valid percent-encoding was written plainly. */
function decodeSegment(value: string): string {
  try {
    return decodeURIComponent(value);
  } catch (error) {
    if (error instanceof URIError) {
      return value;
    }
    throw error;
  }
}
