/** Whether a link installs an app past the store, such as "itms-services://…". */
export function isAppInstallLink(uri: string): boolean {
  return /^\s*itms-s[a-z0-9+.-]*:/i.test(uri);
}
