import { resolve } from 'node:path';

/** The folder that a cloud's own program keeps in step with the user's other devices. */
export interface CloudSettings {
  readonly folder: string;
  /** Seals the keys to the backup, because whoever can read the folder is no more than that. */
  readonly password: string;
}

const shortestPassword = 12;

export interface CloudChoice {
  readonly cloud: CloudSettings | null;
  /** Why there is none although somebody wants it: a sentence for the person who starts the app. */
  readonly cloudProblem: string | null;
}

export function readCloudSettings(environment: NodeJS.ProcessEnv): CloudChoice {
  const { RIVEVIR_CLOUD: folder, RIVEVIR_CLOUD_PASSWORD: password = '' } = environment;
  if (!folder) {
    return withoutCloud(password === '' ? null : 'RIVEVIR_CLOUD names no folder.');
  }
  if ([...password].length < shortestPassword) {
    const problem = password === '' ? 'is not set' : 'is too short';
    return withoutCloud(
      `RIVEVIR_CLOUD_PASSWORD ${problem}. ` +
        `It guards the keys in the folder and needs at least ${shortestPassword} characters.`,
    );
  }
  return { cloud: { folder: resolve(folder), password }, cloudProblem: null };
}

function withoutCloud(reason: string | null): CloudChoice {
  return { cloud: null, cloudProblem: reason && `There is no cloud backup: ${reason}` };
}
