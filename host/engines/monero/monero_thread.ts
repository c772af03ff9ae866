import { type MessagePort, workerData } from 'node:worker_threads';
import { LibraryUtils } from 'monero-ts';
import { answerCalls, ChildCalls } from '../../children/child_calls';
import { parentThreadPort, threadPort } from '../../children/thread_port';
import type { DaemonAnswer } from './daemon_post';
import { createThreadFunctions } from './thread_functions';

// So that the wallet needn't wait for it, which is told when it fails.
LibraryUtils.loadWasmModule().catch(() => {});

const port = parentThreadPort();
const daemon = new ChildCalls(threadPort(workerData as MessagePort));
answerCalls(
  port,
  createThreadFunctions(
    (news) => port.post(['known', news]),
    (trouble) => port.post(['trouble', trouble]),
    (path, body) => daemon.call('post', path, body) as Promise<DaemonAnswer>,
  ),
);
