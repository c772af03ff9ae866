import { HttpClient } from 'monero-ts';
import { expect, test } from 'vitest';
import { LibraryRequests } from './library_requests';

test('a daemon that lacks the last blocks of the wallet is asked for its own, as a payment needs some', async () => {
  const height = 90;
  const answer = (body: Uint8Array) => {
    const { method, params } = JSON.parse(new TextDecoder().decode(body));
    if (method === 'get_info') {
      return { result: { height } };
    }
    return params.end_height < height ? { result: params } : { error: { code: -2 } };
  };
  new LibraryRequests(async (_, body) => ({
    status: 200,
    body: new TextEncoder().encode(JSON.stringify(answer(body))),
  }));
  const lastTen = async (walletHeight: number) => {
    const params = { start_height: walletHeight - 10, end_height: walletHeight - 1 };
    const body = JSON.stringify({ method: 'getblockheadersrange', params });
    const response = await HttpClient.request({ uri: 'http://node.example/json_rpc', body });
    return JSON.parse(response.body).result;
  };
  const own = { start_height: 80, end_height: 89 };
  expect(await lastTen(height)).toEqual(own);
  expect(await lastTen(height + 12)).toEqual(own);
});
