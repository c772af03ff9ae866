import type { GenerationHeader } from './generation_header';

/** The order of generations on every device. */
export function newestFirst(
  a: Pick<GenerationHeader, 'generationId' | 'lamport'>,
  b: Pick<GenerationHeader, 'generationId' | 'lamport'>,
): number {
  return b.lamport - a.lamport || (a.generationId < b.generationId ? -1 : 1);
}
