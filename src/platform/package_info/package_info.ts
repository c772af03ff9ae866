/**
 * What the app says of itself; the build number is text too, so "10" sorts before "9".
 */
export interface PackageInfo {
  readonly appName: string;
  readonly packageName: string;
  readonly version: string;
  readonly buildNumber: string;
}
