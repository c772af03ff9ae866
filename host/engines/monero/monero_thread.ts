import { LibraryUtils } from 'monero-ts';
import { answerCalls } from '../../children/child_calls';
import { parentThreadPort } from '../../children/thread_port';
import { createThreadFunctions } from './thread_functions';

// So that the wallet needn't wait for it, which is told when it fails.
LibraryUtils.loadWasmModule().catch(() => {});

const port = parentThreadPort();
answerCalls(
  port,
  createThreadFunctions((news) => port.post(['known', news])),
);
