import type { PackageInfo } from '#/platform/package_info/package_info';
import { toBase64 } from '#/toolkit/base64';

/** How web apps show this wallet in their lists. */
export interface WalletIdentity {
  readonly name: string;
  /** The app's name on its devices, which is a web address the other way round. */
  readonly rdns: string;
  /** The picture itself: pages can't reach the app's files. */
  readonly icon: string;
}

export async function loadWalletIdentity({ appName, packageName }: PackageInfo): Promise<WalletIdentity> {
  const picture = await fetch('/icons/app_icon_128.png');
  if (!picture.ok) {
    throw new Error(`The app's picture is missing: ${picture.status}`);
  }
  const icon = `data:image/png;base64,${toBase64(new Uint8Array(await picture.arrayBuffer()))}`;
  return { name: appName, rdns: packageName, icon };
}
