import { workerData } from 'node:worker_threads';
import { answerCalls } from '../../children/child_calls';
import { parentThreadPort } from '../../children/thread_port';
import { OwnOutputs } from './own_outputs';
import { readBlocksAt, shortImage } from './read_blocks';

/** What a thread found in its share of an answer. */
export interface Findings {
  /** Of what may be the wallet's. */
  readonly places: readonly number[];
  /** The highest number of an address that is paid there. */
  readonly address: number;
  /** Key images by their first six bytes, each behind its place. */
  readonly keyImages: Float64Array;
}

const own = new OwnOutputs(workerData as Uint8Array);

const functions = {
  spendKeys: (mainKey: string, from: number, count: number): string[] => own.spendKeys(mainKey, from, count),
  watch: (spendKeys: readonly string[]): void => own.watch(spendKeys),
  find(answer: Uint8Array, blocksAt: readonly number[], first: number, step: number): Findings {
    const { tests, keyImages, odd } = readBlocksAt(answer, blocksAt, first, step);
    const { places, address } = own.find(tests);
    return {
      places: [...places, ...odd],
      address,
      keyImages: Float64Array.from(keyImages.flatMap(([place, image]) => [place, shortImage(image)])),
    };
  },
};
export type FinderFunctions = typeof functions;

answerCalls(parentThreadPort(), functions);
