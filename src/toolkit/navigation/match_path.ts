export type PathParameters = Readonly<Record<string, string>>;

/**
 * The decoded parameters of a path, or null when it doesn't fit the pattern.
 *
 *     matchPath('/asset/:assetId', '/asset/a%2Fb')  // { assetId: 'a/b' }
 */
export function matchPath(pattern: string, path: string): PathParameters | null {
  const wanted = pattern.split('/');
  const given = path.split('/');
  if (given.length !== wanted.length) {
    return null;
  }
  const parameters: Record<string, string> = {};
  for (const [index, segment] of wanted.entries()) {
    const value = given[index] ?? '';
    if (segment.startsWith(':') && value !== '') {
      parameters[segment.slice(1)] = decode(value);
    } else if (segment !== value) {
      return null;
    }
  }
  return parameters;
}

/** A value that is no valid percent-encoding was written plainly. */
function decode(value: string): string {
  try {
    return decodeURIComponent(value);
  } catch (error) {
    if (error instanceof URIError) {
      return value;
    }
    throw error;
  }
}
