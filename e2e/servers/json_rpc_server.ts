/*
 * Subclasses supply `methods` and may move `path`. A request to another path gives undefined,
 * which `HttpServer` sends as a 404.
 */
import { HttpServer } from './http_server';
import { answerRpc, type RpcMethods } from './json_rpc';

/** JSON-RPC over HTTP at one path. */
export abstract class JsonRpcServer extends HttpServer {
  abstract readonly methods: RpcMethods;
  protected readonly path: string = '/';

  protected answer(url: URL, body: string): unknown {
    return url.pathname === this.path ? answerRpc(this.methods, body, this.requests) : undefined;
  }
}
