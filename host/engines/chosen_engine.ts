import { pathToFileURL } from 'node:url';
import type { CreateEngine } from './engine';

/** Engines for practice, with the setting by which the person who starts the app puts another in the place of each. */
const engineSettings = { zano: 'RIVEVIR_ZANO_ENGINE', zcash: 'RIVEVIR_ZCASH_ENGINE' } as const;

/**
 * A practice engine, or the module that takes its place when the person who starts the app names one: it exports a
 * `createEngine` whose methods are the same. `#/platform/engines` says what it owes to whoever pays with it.
 */
export function chosenEngine(
  name: keyof typeof engineSettings,
  createPracticeEngine: CreateEngine,
): CreateEngine {
  return async (context) => {
    const path = process.env[engineSettings[name]];
    if (!path) {
      return createPracticeEngine(context);
    }
    const module: { readonly createEngine: CreateEngine } = await import(
      /* @vite-ignore */ pathToFileURL(path).href
    );
    return module.createEngine(context);
  };
}

/** Said of all at the start of the host: said when an engine is first used, it would tell of wallets that are hidden. */
export function practiceNotices(): string[] {
  return Object.entries(engineSettings)
    .filter(([, setting]) => !process.env[setting])
    .map(
      ([name]) => `Engines: ${name} is a practice engine: its coins are not real, and it moves no real ones.`,
    );
}
