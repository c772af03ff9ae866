import { ChannelError } from '#/platform/channels/channels';

const codes: Readonly<Record<string, string>> = {
  ENOSPC: 'quota',
  EDQUOT: 'quota',
  EACCES: 'restricted',
  EPERM: 'restricted',
  EROFS: 'restricted',
};

/** Windows says "UNKNOWN" of files that lie in the cloud alone while its program doesn't run. */
const systemCode = /^(E[A-Z0-9]+|UNKNOWN)$/;

/** What the app is told of a folder that fails: most often its drive is gone, for now. */
export function folderTrouble(error: unknown): unknown {
  const { code } = error as NodeJS.ErrnoException;
  return error instanceof ChannelError || typeof code !== 'string' || !systemCode.test(code)
    ? error
    : new ChannelError(codes[code] ?? 'offline', `the folder can't be used: ${code}`);
}
