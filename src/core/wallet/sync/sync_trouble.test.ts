import { expect, test } from 'vitest';
import { HttpFailure } from '#/platform/http/http_client';
import { CoinType } from '../../coins/coin_type';
import { EngineUnresponsiveException, NetworkException } from '../../error/exceptions';
import {
  ElectrumConnectionException,
  ElectrumUnreachableException,
} from '../../network/electrum/electrum_exceptions';
import { StuckNodeException } from './stuck_node_exception';
import { syncTrouble } from './sync_trouble';
import { WrongNetworkException } from './wrong_network_exception';

const cause = new HttpFailure('connectionError', 'ECONNREFUSED');

test.each([
  [new ElectrumUnreachableException('could not reach 127.0.0.1:9'), "node.test:50002 can't be reached."],
  [new Error('it could not be reached', { cause }), "node.test:50002 can't be reached."],
  [new ElectrumConnectionException('closed'), "node.test:50002 doesn't answer."],
  [new HttpFailure('receiveTimeout', 'late'), "node.test:50002 doesn't answer."],
  [new NetworkException('Zcash chain height: status UNAVAILABLE'), "node.test:50002 doesn't answer."],
  [new StuckNodeException('stuck at block 7 for 61s'), 'node.test:50002 hears of no new blocks.'],
  [new HttpFailure('badResponse', 'HTTP 429', 429), 'node.test:50002 has too much to do right now.'],
  [new HttpFailure('badResponse', 'HTTP 500', 500), 'node.test:50002 gives no useful answers.'],
  [new SyntaxError('Unexpected token <'), 'node.test:50002 gives no useful answers.'],
  [new WrongNetworkException('chain id 56'), "node.test:50002 isn't a Bitcoin Cash node."],
  [new EngineUnresponsiveException('scan'), 'Something went wrong while the wallet was syncing.'],
])('people read of %s: "%s"', (error, sentence) => {
  const nodeUrl = 'ssl://node.test:50002/?key=secret';
  expect(syncTrouble(error, { coin: CoinType.bitcoinCash, nodeUrl })).toBe(sentence);
});
