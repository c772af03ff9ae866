import { parentPort } from 'node:worker_threads';
import type { ChildPort } from './child_calls';

interface Thread {
  postMessage(message: unknown): void;
  on(event: 'message', listener: (message: unknown) => void): unknown;
}

/** The road to a worker thread. */
export function threadPort(thread: Thread): ChildPort {
  return {
    post: (message) => thread.postMessage(message),
    onMessage: (listener) => thread.on('message', listener),
  };
}

/** The road from inside a worker thread to the one that started it. */
export function parentThreadPort(): ChildPort {
  if (!parentPort) {
    throw new Error('This module runs in a worker thread.');
  }
  return threadPort(parentPort);
}
