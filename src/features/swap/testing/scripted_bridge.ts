import type { JsonObject } from '#/core/utils/json_object';
import { writeJson } from '#/core/utils/write_json';
import { FakeHttp, type FakeRequest } from '#/platform/http/fake_http';
import { TindralDollarBridgeClient } from '../data/bridge/tindral_dollar_bridge_client';

export interface BridgeQuestion {
  readonly body: JsonObject;
  readonly path: string;
}

/** Gives the payload of an answer, or throws a `Refused`. Undefined: the bridge has no such page. */
export type BridgeScript = Readonly<Record<string, (question: BridgeQuestion) => unknown>>;

export class Refused {
  constructor(
    readonly status: number,
    readonly message: string,
    readonly payload: JsonObject | null = null,
  ) {}
}

/** A bridge whose answers a test writes, by the first part of the path. They can change while it runs. */
export function scriptedBridge(script: BridgeScript) {
  const questions: BridgeQuestion[] = [];
  const http = new FakeHttp((request) => {
    const question = questionIn(request);
    questions.push(question);
    const [page = ''] = question.path.split('/');
    try {
      const payload = script[page]?.(question);
      return payload === undefined ? { status: 404 } : { body: writeJson({ status: 200, payload }) };
    } catch (error) {
      if (error instanceof Refused) {
        return { status: error.status, body: JSON.stringify(error) };
      }
      throw error;
    }
  });
  return { client: new TindralDollarBridgeClient(http.clients, 'https://bridge.example'), questions };
}

function questionIn({ body, url }: FakeRequest): BridgeQuestion {
  const path = url.slice(url.indexOf('/tindral-swap/') + '/tindral-swap/'.length);
  return { path, body: body === '' ? {} : JSON.parse(body) };
}
