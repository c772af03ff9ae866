import { createHash, timingSafeEqual } from 'node:crypto';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { Duplex } from 'node:stream';
import { WebSocketServer } from 'ws';
import { bridgePath, bridgeProtocol, secretProtocolPrefix } from '#/platform/bridge_protocol';
import { longestMessage } from '#/platform/wire/wire_codec';
import type { HostLog, HostServiceTable } from '../services/host_service';
import { listenOnLoopback } from './loopback_listener';
import { PageSeat } from './page_seat';

/** An empty page of this origin. */
export const openingPath = '/opening';
const openingPage = '<!doctype html><meta name="color-scheme" content="dark"><title>Rivevir Ovuvor</title>';
/** Where a new window waits until it has the cookie of this name with the secret, which leads it to the app. */
export const windowPath = '/window';
export const windowCookie = 'host_secret';

/** More connections than this besides the bridge are no browser's doing. */
const connectionLimit = 64;

const contentPolicy = [
  "default-src 'none'",
  "script-src 'self' 'wasm-unsafe-eval'",
  "worker-src 'self'",
  "connect-src 'self'",
  "style-src 'self'",
  "font-src 'self'",
  "img-src 'self' blob: data:",
  "media-src 'self' blob:",
  "base-uri 'none'",
  "form-action 'none'",
  "frame-ancestors 'none'",
].join('; ');

const headers = new Map([
  ['content-security-policy', contentPolicy],
  ['cross-origin-embedder-policy', 'require-corp'],
  ['cross-origin-opener-policy', 'same-origin'],
  ['cross-origin-resource-policy', 'same-origin'],
  ['referrer-policy', 'no-referrer'],
  ['x-content-type-options', 'nosniff'],
  ['x-frame-options', 'DENY'],
]);

/** Answers what the page is made of. */
export interface PageSource {
  serve(request: IncomingMessage, response: ServerResponse): void;
  /** Takes WebSockets other than the bridge; without it they are refused. */
  upgrade?(request: IncomingMessage, socket: Duplex, head: Buffer): void;
}

export interface HostServerOptions {
  /** 0 takes a free one. */
  readonly port: number;
  /** Only a page that knows it reaches the services. */
  readonly secret: string;
  readonly page: PageSource;
  readonly services: HostServiceTable;
  readonly log: HostLog;
}

export interface HostServer {
  readonly port: number;
  readonly origin: string;
  /** Whether a page uses the services now. */
  readonly hasPage: boolean;
  /** Another host has the data: this one tells its page so, and serves nobody any more. */
  handOver(): void;
  /** Resolves when all that the page held is released. */
  close(): Promise<void>;
}

export async function startHostServer(options: HostServerOptions): Promise<HostServer> {
  const { secret, page, log } = options;
  const server = createServer();
  limitConnections(server);
  const listener = await listenOnLoopback(server, options.port);
  const host = `localhost:${listener.port}`;
  const origin = `http://${host}`;
  const seat = new PageSeat(options.services, log);
  const sockets = new WebSocketServer({
    noServer: true,
    maxPayload: longestMessage,
    handleProtocols: () => bridgeProtocol,
  });

  server.on('request', (request, response) => {
    response.setHeaders(headers);
    if (request.headers.host !== host || (request.headers.origin ?? origin) !== origin) {
      response.writeHead(403, { connection: 'close' }).end();
    } else if (request.url === openingPath) {
      response.setHeader('content-type', 'text/html').end(openingPage);
    } else if (request.url === windowPath) {
      if (isSame(secretInCookie(request), secret)) {
        response.writeHead(302, { location: '/' }).end();
      } else {
        response.writeHead(200, { 'content-type': 'text/html', refresh: '0.1' }).end(openingPage);
      }
    } else {
      page.serve(request, response);
    }
  });
  server.on('upgrade', (request, socket, head) => {
    const isOwn = request.headers.host === host && request.headers.origin === origin;
    const offered = offeredSecret(request) || secretInCookie(request);
    if (isOwn && request.url === bridgePath && isSame(offered, secret)) {
      sockets.handleUpgrade(request, socket, head, (bridge) => void seat.take(bridge));
    } else if (isOwn && request.url !== bridgePath && page.upgrade) {
      page.upgrade(request, socket, head);
    } else {
      refuse(socket);
    }
  });
  return {
    port: listener.port,
    origin,
    get hasPage() {
      return seat.taken;
    },
    handOver: () => seat.handOver(),
    async close() {
      listener.close();
      await seat.close();
      server.closeAllConnections();
    },
  };
}

/**
 * Closes the one that has been idle longest, or else the oldest, so that a flood of them neither keeps the page out nor
 * takes all file handles.
 */
function limitConnections(server: Server): void {
  const idle = new Set<Duplex>();
  const busy = new Set<Duplex>();
  server.on('connection', (socket) => {
    idle.add(socket);
    socket.once('close', () => {
      idle.delete(socket);
      busy.delete(socket);
    });
    if (idle.size + busy.size > connectionLimit) {
      const [oldest] = idle.size > 1 ? idle : busy;
      oldest?.destroy();
    }
  });
  server.on('request', ({ socket }, response) => {
    idle.delete(socket);
    busy.add(socket);
    response.once('close', () => {
      if (busy.delete(socket) && !socket.destroyed) {
        idle.add(socket);
      }
    });
  });
  server.on('upgrade', ({ socket }) => idle.delete(socket));
}

function offeredSecret(request: IncomingMessage): string {
  const offered = request.headers['sec-websocket-protocol']?.split(/\s*,\s*/) ?? [];
  return (
    offered.find((name) => name.startsWith(secretProtocolPrefix))?.slice(secretProtocolPrefix.length) ?? ''
  );
}

/** Scripts can't read it, so nothing in the window can tell the secret to anybody. */
function secretInCookie({ headers }: IncomingMessage): string {
  const cookies = headers.cookie?.split(/;\s*/) ?? [];
  const start = `${windowCookie}=`;
  return cookies.find((cookie) => cookie.startsWith(start))?.slice(start.length) ?? '';
}

/** Takes the same time however much of it was guessed. */
function isSame(offered: string, secret: string): boolean {
  const digest = (text: string) => createHash('sha256').update(text).digest();
  return timingSafeEqual(digest(offered), digest(secret));
}

function refuse(socket: Duplex): void {
  socket.on('error', () => socket.destroy());
  socket.once('finish', () => socket.destroy());
  socket.end('HTTP/1.1 403 Forbidden\r\nconnection: close\r\ncontent-length: 0\r\n\r\n');
}
