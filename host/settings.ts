import { homedir } from 'node:os';
import { join, resolve } from 'node:path';
import { type CloudChoice, readCloudSettings } from './cloud/cloud_settings';
import { StartError } from './start_error';

export interface Settings extends CloudChoice {
  readonly dataFolder: string;
  /** Null: the one of the last start if it is free, because the browser keeps its permissions by address. */
  readonly port: number | null;
  /** Path of the program that shows the app, or "none"; null looks for one. */
  readonly browser: string | null;
  /** For the browser in which web pages run, so that practice servers can take the places of real ones. */
  readonly webFlags: readonly string[];
}

export function readSettings(environment: NodeJS.ProcessEnv): Settings {
  const {
    RIVEVIR_DATA: dataFolder,
    RIVEVIR_PORT: port,
    RIVEVIR_BROWSER: browser,
    RIVEVIR_WEB_FLAGS: webFlags,
  } = environment;
  return {
    dataFolder: resolve(dataFolder || usualDataFolder(environment)),
    port: port ? readPort(port) : null,
    browser: browser || null,
    // Flags can have blanks in them.
    webFlags: webFlags ? webFlags.trim().split(/\s+(?=--)/) : [],
    ...readCloudSettings(environment),
  };
}

export function settingsHelp(): string {
  return `Settings are environment variables:
  RIVEVIR_DATA     folder of everything that the app keeps
                   (usually ${usualDataFolder(process.env)})
  RIVEVIR_PORT     port on this machine's own address; 0 takes any free one
                   (usually the one of the last start)
  RIVEVIR_BROWSER  browser of the Chromium family that shows the app, or "none"
                   (usually the first one found)
  RIVEVIR_CLOUD    folder for the cloud backup, which your cloud's own program
                   keeps in step with your other devices
                   (usually there is no cloud backup)
  RIVEVIR_CLOUD_PASSWORD
                   guards the keys in that folder; 12 characters at least.
                   Without it a new computer can't bring the backup back
  RIVEVIR_KEYRING  "off" keeps the key of the stored secrets in a file beside them
                   (usually the system's keyring has it)
  RIVEVIR_ZANO_ENGINE
                   full path of a module that holds the Zano wallets
                   (usually the practice engine, which moves no real coins)
  RIVEVIR_ZCASH_ENGINE
                   the same for the Zcash wallets
  RIVEVIR_MONERO_CHAIN
                   "practice" lets Monero wallets use the practice node, and no other
                   (usually they use Monero's own chain)`;
}

function usualDataFolder(environment: NodeJS.ProcessEnv): string {
  const home = homedir();
  if (process.platform === 'win32') {
    return join(environment.LOCALAPPDATA || join(home, 'AppData', 'Local'), 'Rivevir Ovuvor');
  }
  if (process.platform === 'darwin') {
    return join(home, 'Library', 'Application Support', 'Rivevir Ovuvor');
  }
  // The convention says to ignore a relative path there.
  const shared = environment.XDG_DATA_HOME?.startsWith('/') ? environment.XDG_DATA_HOME : null;
  return join(shared ?? join(home, '.local', 'share'), 'rivevir-ovuvor');
}

function readPort(text: string): number {
  const port = Number(text);
  if (!Number.isInteger(port) || port < 0 || port > 65_535) {
    throw new StartError(`RIVEVIR_PORT is "${text}", which is no port.`);
  }
  return port;
}
