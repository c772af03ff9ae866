/*
 * Reads the package details from the host, which takes a promise; the page keeps the result as a
 * plain value.
 */
import type { PackageInfo } from './package_info';

export interface PackageInfoHost {
  read(): Promise<PackageInfo>;
}
