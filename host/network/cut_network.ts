import type { Socket } from 'node:net';
import { SocketFailure } from '#/platform/sockets/sockets';

const openSockets = new Set<Socket>();
let isCut = false;

/** Takes the network away from all that the page opens, as whole-app tests need it, or gives it back. */
export function cutNetwork(cut: boolean): void {
  isCut = cut;
  if (isCut) {
    for (const socket of openSockets) {
      socket.destroy(networkDown());
    }
  }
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

function networkDown(): SocketFailure {
  return new SocketFailure('socket', 'the network is down', 'ENETDOWN');
}
