import { pathToFileURL } from 'node:url';
import type { CreateEngine } from './engine';

/**
 * A practice engine, or the module that takes its place when the person who starts the app names one in this setting: it
 * exports a `createEngine` whose methods are the same.
 */
export function chosenEngine(setting: string, createPracticeEngine: CreateEngine): CreateEngine {
  return async (context) => {
    const path = process.env[setting];
    if (!path) {
      context.emit(
        'engine.notice',
        'is a practice engine: its coins are not real, and it moves no real ones.',
      );
      return createPracticeEngine(context);
    }
    const module: { readonly createEngine: CreateEngine } = await import(
      /* @vite-ignore */ pathToFileURL(path).href
    );
    return module.createEngine(context);
  };
}
