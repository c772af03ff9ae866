import type { WebSocket } from 'ws';
import { type MessagePort, openedElsewhereCode, takenOverCode } from '#/platform/bridge_protocol';
import type { HostLog, HostServiceTable } from '../services/host_service';
import { connectPage, type PageConnection } from './page_connection';

/** While more than this waits to be taken by the page, no further call of it is read. */
const unsentLimit = 64 * 1024 * 1024;

/** A page that leaves so much lie doesn't read its answers at all. */
const unreadLimit = 512 * 1024 * 1024;

const pingInterval = 20_000;
/** Several, because after the machine slept one ping is late without any fault of the page. */
const unansweredPingLimit = 3;

/**
 * The one place from which the services can be used. The page that came last has it; before its first call is
 * answered, everything that the page before it held has been released.
 */
export class PageSeat {
  readonly #services: HostServiceTable;
  readonly #log: HostLog;
  #socket: WebSocket | null = null;
  #page: PageConnection | null = null;
  #vacated: Promise<void> = Promise.resolve();
  #isHandedOver = false;

  constructor(services: HostServiceTable, log: HostLog) {
    this.#services = services;
    this.#log = log;
  }

  get taken(): boolean {
    return this.#socket !== null;
  }

  async take(socket: WebSocket): Promise<void> {
    if (this.#isHandedOver) {
      socket.close(takenOverCode);
      return;
    }
    socket.pause();
    socket.on('error', (error) =>
      this.#log.warn(`Host: the connection to the page failed: ${error.message}`),
    );
    socket.once('close', () => {
      if (this.#socket === socket) {
        this.#vacate();
      }
    });
    this.#vacate(openedElsewhereCode, 'opened elsewhere');
    this.#socket = socket;
    await this.#vacated;
    if (this.#socket === socket) {
      this.#page = connectPage(this.#services, messagePort(socket, this.#log), this.#log);
      watchPulse(socket);
      socket.resume();
    }
  }

  /** Another host has the data. What the page held is not put in order, because that would change it. */
  handOver(): void {
    this.#isHandedOver = true;
    this.#page = null;
    this.#vacate(takenOverCode, 'the data is in use elsewhere');
  }

  async close(): Promise<void> {
    this.#vacate(1001, 'the host ends');
    await this.#vacated;
  }

  #vacate(code?: number, reason?: string): void {
    this.#socket?.close(code, reason);
    this.#socket = null;
    if (this.#page) {
      this.#vacated = this.#page.end();
      this.#page = null;
    }
  }
}

function messagePort(socket: WebSocket, log: HostLog): MessagePort {
  return {
    send(bytes) {
      socket.send(bytes, () => {
        if (socket.isPaused && socket.bufferedAmount <= unsentLimit) {
          socket.resume();
        }
      });
      if (socket.bufferedAmount > unreadLimit) {
        log.warn('Host: the page does not read its answers. Its connection is ended.');
        socket.terminate();
      } else if (socket.bufferedAmount > unsentLimit) {
        socket.pause();
      }
    },
    onMessage(listener) {
      socket.on('message', (data) => {
        try {
          listener(data as Buffer);
        } catch (error) {
          // Without the error's text, which may quote what the page sent.
          log.warn(`Host: the page sent a malformed message (${(error as Error).name}).`);
          socket.terminate();
        }
      });
    },
  };
}

/** Ends the connection to a browser that hangs; one that was closed or crashed ends it by itself. */
function watchPulse(socket: WebSocket): void {
  let unanswered = 0;
  const timer = setInterval(() => {
    if (unanswered === unansweredPingLimit) {
      socket.terminate();
    } else {
      unanswered += 1;
      socket.ping();
    }
  }, pingInterval);
  socket.on('pong', () => {
    unanswered = 0;
  });
  socket.once('close', () => clearInterval(timer));
}
