import { parentPort } from 'node:worker_threads';
import { answerCalls } from '../../children/child_calls';
import { createThreadFunctions } from './thread_functions';

if (!parentPort) {
  throw new Error('This module runs in a worker thread.');
}
const port = parentPort;
answerCalls(
  {
    post: (message) => port.postMessage(message),
    onMessage: (listener) => port.on('message', listener),
  },
  createThreadFunctions((news) => port.postMessage(['known', news])),
);
