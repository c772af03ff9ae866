import type { Socket } from 'node:net';
import { BroadcastChannel, getEnvironmentData, setEnvironmentData } from 'node:worker_threads';
import { SocketFailure } from '#/platform/sockets/sockets';
import type { Cancel } from '#/toolkit/cancel';

type Follower = (isCut: boolean) => Promise<unknown>;

const name = 'network_is_cut';
const openSockets = new Set<Socket>();
const followers = new Set<Follower>();
/** Threads that start later know it from the beginning. */
let isCut = getEnvironmentData(name) === true;

const threads = new BroadcastChannel(name);
threads.onmessage = (message: unknown) => apply((message as { readonly data: boolean }).data);
threads.unref();

/** Takes the network away from all that the page opens, as whole-app tests need it, or gives it back. */
export async function cutNetwork(cut: boolean): Promise<void> {
  apply(cut);
  setEnvironmentData(name, cut);
  threads.postMessage(cut);
  await Promise.all([...followers].map((follow) => follow(cut)));
}

/** For another process that has to do the same. Begins with how it is now. */
export function followCuts(follow: Follower): Cancel {
  followers.add(follow);
  if (isCut) {
    void follow(isCut);
  }
  return () => followers.delete(follow);
}

export function throwIfCut(): void {
  if (isCut) {
    throw networkDown();
  }
}

export function breakWhenCut(socket: Socket): void {
  openSockets.add(socket);
  socket.once('close', () => openSockets.delete(socket));
}

function apply(cut: boolean): void {
  isCut = cut;
  if (isCut) {
    for (const socket of openSockets) {
      socket.destroy(networkDown());
    }
  }
}

function networkDown(): SocketFailure {
  return new SocketFailure('socket', 'the network is down', 'ENETDOWN');
}
