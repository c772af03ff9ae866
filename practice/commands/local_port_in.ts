import { parseEnv } from '#/config/env';
import { readEnvFile } from '../../host/env_file';

/** The port of the node on this computer that a line of ".env" leads the app to, or the usual one. */
export async function localPortIn(setting: string, usualPort: number): Promise<number> {
  const text = await readEnvFile('.').catch((error: NodeJS.ErrnoException) => {
    if (error.code !== 'ENOENT') {
      throw error;
    }
    return '';
  });
  const port = /\/\/127\.0\.0\.1:(\d+)/.exec(parseEnv(text).get(setting) ?? '')?.[1];
  return port === undefined ? usualPort : Number(port);
}
