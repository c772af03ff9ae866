/*
 * Answers JSON-RPC calls from `methods` at one path and gives undefined elsewhere, which goes out
 * as a 404. Calls at that path are named by their `method` member, so `faults` can single out one
 * method.
 */
import { jsonMember } from '#/core/utils/json_member';
import { parseJson } from '#/core/utils/parse_json';
import { HttpServer } from './http_server';
import { answerRpc, type RpcMethods } from './json_rpc';

/** JSON-RPC over HTTP at one path. */
export abstract class JsonRpcServer extends HttpServer {
  abstract readonly methods: RpcMethods;
  protected readonly path: string = '/';

  protected override nameOf(url: URL, body: string): string {
    // What is asked elsewhere need not be JSON.
    return url.pathname === this.path
      ? String(jsonMember(parseJson(body), 'method'))
      : super.nameOf(url, body);
  }

  protected answer(url: URL, body: string): unknown {
    return url.pathname === this.path ? answerRpc(this.methods, body, this.requests) : undefined;
  }
}
