/*
 * Builds a header for tests that look only at a generation's place in the history: its id,
 * parents, counter and time. The rest is fixed and there are no sections.
 */
import { GenerationHeader } from '../../format/generation/generation_header';

interface TestHeader {
  readonly lamport?: number;
  readonly parents?: readonly string[];
  readonly createdAtMs?: number;
}

export function testHeader(
  generationId: string,
  { createdAtMs = 0, lamport = 1, parents = [] }: TestHeader = {},
): GenerationHeader {
  return new GenerationHeader({
    generationId,
    parentIds: parents,
    keysetId: 'ks_1',
    writerBuild: 2,
    minWriterBuild: 1,
    createdAtMs,
    devicePseudonym: 'dev_other',
    platform: 'android',
    lamport,
    sections: [],
  });
}
