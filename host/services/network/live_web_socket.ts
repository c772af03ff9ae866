import { once } from 'node:events';
import { WebSocket } from 'ws';
import { SocketFailure } from '#/platform/sockets/sockets';
import { TimeLimit } from './time_limit';

/** So many texts wait for a reader before the other side is held back. */
const waitingTexts = 100;
/** How long the other side has to say farewell. */
const farewellTime = 2_000;

/** An open WebSocket with one reader, which notices when the other side is gone without a word. */
export class LiveWebSocket {
  readonly #socket: WebSocket;
  readonly #texts: ReadableStreamDefaultReader<string>;
  #isClosing = false;
  #isAnswered = true;

  constructor(socket: WebSocket, pingInterval: number) {
    this.#socket = socket;
    const pings = setInterval(() => this.#ping(), pingInterval);
    socket.on('pong', () => {
      this.#isAnswered = true;
    });
    socket.once('close', () => clearInterval(pings));
    this.#texts = textsOf(socket, () => this.#isClosing).getReader();
  }

  /** Null when the connection has ended as it should. */
  async read(): Promise<string | null> {
    const { done, value } = await this.#texts.read();
    return done ? null : value;
  }

  send(text: string): Promise<void> {
    return new Promise((resolve, reject) => {
      this.#socket.send(text, (error) =>
        error ? reject(new SocketFailure('socket', error.message)) : resolve(),
      );
    });
  }

  async close(): Promise<void> {
    this.#isClosing = true;
    if (this.#socket.readyState === WebSocket.CLOSED) {
      return;
    }
    const end = once(this.#socket, 'close');
    const limit = new TimeLimit();
    limit.start(farewellTime, () => this.#socket.terminate());
    this.#socket.resume();
    this.#socket.close(1000);
    await end;
    limit.stop();
  }

  #ping(): void {
    if (this.#socket.isPaused) {
      return; // Its answers lie behind the texts that nobody has read.
    }
    if (this.#isAnswered) {
      this.#isAnswered = false;
      this.#socket.ping();
    } else {
      this.#socket.terminate();
    }
  }
}

function textsOf(socket: WebSocket, isClosing: () => boolean): ReadableStream<string> {
  return new ReadableStream<string>(
    {
      start(controller) {
        socket.on('message', (data, isBinary) => {
          if (!isBinary) {
            controller.enqueue(String(data));
          }
          if ((controller.desiredSize ?? 0) <= 0 && !isClosing()) {
            socket.pause();
          }
        });
        socket.once('close', (code) => {
          // No farewell came.
          if (code === 1006 && !isClosing()) {
            controller.error(new SocketFailure('socket', 'the connection broke'));
          } else {
            controller.close();
          }
        });
      },
      pull: () => socket.resume(),
    },
    { highWaterMark: waitingTexts },
  );
}
