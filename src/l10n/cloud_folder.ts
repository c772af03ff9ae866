/** What a computer's store of the cloud backup is called, where phones have the name of a cloud. */
export const cloudFolder = 'your cloud folder';

/** Nobody signs in to a folder: whoever has it and its password can restore the backup. */
export function unlessFolder(ofAccount: (provider: string) => string, ofFolder: string) {
  return (provider: string) => (provider === cloudFolder ? ofFolder : ofAccount(provider));
}
