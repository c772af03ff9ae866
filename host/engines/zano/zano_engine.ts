import { pathToFileURL } from 'node:url';
import type { CreateEngine } from '../engine';
import { createPracticeEngine } from './practice_engine';

/**
 * The practice engine, or the module that the person who starts the app names: it exports a `createEngine` whose
 * methods are the same ten entry points.
 */
export const createZanoEngine: CreateEngine = async (context) => {
  const path = process.env.RIVEVIR_ZANO_ENGINE;
  if (!path) {
    return createPracticeEngine(context);
  }
  const module: { readonly createEngine: CreateEngine } = await import(
    /* @vite-ignore */ pathToFileURL(path).href
  );
  return module.createEngine(context);
};
