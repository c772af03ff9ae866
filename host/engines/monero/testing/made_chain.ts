import { poolOf } from '../daemon_answers';
import { blocksPath, hashesPath, poolPath } from '../daemon_paths';
import type { DaemonPost } from '../daemon_post';
import { MessageReader, messageOf, numberMember, sectionsMember, size, textMember } from '../storage_message';
import {
  bytes,
  hashOf,
  key,
  type MadeOutput,
  type MadeTransaction,
  prunableHash,
  section,
  strangeOutput,
  transactionKey,
  varint,
  writeOutput,
} from './made_transaction';

interface MadeBlock {
  readonly hash: Buffer;
  /** As it lies in the daemon's answer. */
  readonly section: Uint8Array;
  readonly indices: Uint8Array;
}

export interface BlockOrder {
  readonly transactions?: readonly MadeTransaction[];
  /** What the reward is paid to, with the key 0 of `transactionKey`. */
  readonly reward?: readonly MadeOutput[];
}

const genesisReward = Buffer.from(
  '013c01ff0001ffffffffffff03029b2e4c0281c0b02e7c53291a94d1d0cbff8883f8024f5142ee494ffbbd08807121017767aafcde9be00dcfd098715ebcf7f410daebc582fda69d24a28e9d0bc890d1',
  'hex',
);
const ok = textMember('status', Buffer.from('OK'));

/**
 * A chain whose blocks are made within a test, in no time and with whatever a wallet may meet there, and the daemon that
 * tells of it. Nobody checks that its coins could be spent.
 */
export class MadeChain {
  readonly #blocks: MadeBlock[] = [];
  /** Wait for a block. */
  waiting: readonly MadeTransaction[] = [];
  perAnswer = 1_000;
  /** The last known blocks of wallets that asked for new ones together with what waits. Newer daemons tell both. */
  readonly poolAskedAt: number[] = [];
  /** Tells replaced blocks from those before them. */
  #salt = 0;
  /** Comes with each request. */
  onAsked: (path: string) => void = () => {};

  constructor() {
    const nonce = Buffer.alloc(4);
    nonce.writeUInt32LE(10_000);
    this.#add(bytes(1, 0, 0, key(0), nonce), genesisReward, hashOf(genesisReward), [], 1);
  }

  get height(): number {
    return this.#blocks.length;
  }

  hashAt(height: number): Uint8Array {
    return this.#blocks[height]?.hash ?? key(255);
  }

  /** More blocks, the first of which has these transactions. */
  grow(count: number, order: BlockOrder = {}): void {
    for (let made = 0; made < count; made += 1) {
      this.#grow(made === 0 ? order : {});
    }
  }

  /** Forgets its last blocks, so that others take their place. */
  undo(count: number): void {
    this.#salt += 1;
    this.#blocks.splice(-count);
  }

  readonly post: DaemonPost = async (path, body) => {
    this.onAsked(path);
    const answer = this.#answers[path];
    const value = answer ? answer.call(this, body) : this.#answerText(`${Buffer.from(body)}`);
    return { status: 200, body: value instanceof Uint8Array ? value : Buffer.from(JSON.stringify(value)) };
  };

  readonly #answers: Record<string, (body: Uint8Array) => Uint8Array | object> = {
    [blocksPath]: (body) => this.#blocksFor(body),
    [hashesPath]: (body) => {
      const { start } = placeIn(body, this.#blocks);
      const hashes = Buffer.concat(this.#blocks.slice(start).map(({ hash }) => hash));
      return messageOf([
        ...[numberMember('current_height', this.height), textMember('m_block_ids', hashes)],
        ...[numberMember('start_height', start), ok],
      ]);
    },
    [poolPath]: () => poolOf(this.waiting.map(({ hash }) => hash)),
    '/gettransactions': (body) => {
      const { txs_hashes: wanted } = JSON.parse(`${Buffer.from(body)}`) as { txs_hashes: string[] };
      const txs = this.waiting
        .filter(({ hash }) => wanted.includes(hash.toString('hex')))
        .map(({ hash, blob }) => ({
          tx_hash: hash.toString('hex'),
          as_hex: '',
          pruned_as_hex: blob.toString('hex'),
          prunable_as_hex: '',
          prunable_hash: prunableHash.toString('hex'),
          in_pool: true,
          double_spend_seen: false,
          received_timestamp: 1_767_225_600,
          relayed: true,
        }));
      return { status: 'OK', txs };
    },
  };

  #answerText(question: string): object {
    const { height } = this;
    const about = { status: 'OK', untrusted: false };
    const results: Record<string, object> = {
      get_info: {
        ...{ ...about, height, target_height: 0, nettype: 'mainnet', mainnet: true, synchronized: true },
        ...{ adjusted_time: Math.trunc(Date.now() / 1000), block_weight_limit: 600_000 },
      },
      get_version: { ...about, version: 196_618, release: true },
      hard_fork_info: { ...about, version: 16, enabled: true, earliest_height: 1 },
      get_block_header_by_height: {},
    };
    const { method = 'get_info' } = question ? JSON.parse(question) : {};
    const result = results[method];
    if (!result) {
      throw new Error(`This daemon does not know ${method}.`);
    }
    return question ? { jsonrpc: '2.0', id: '0', result } : result;
  }

  #blocksFor(body: Uint8Array): Uint8Array {
    const { start, isExplicit, wantsPool } = placeIn(body, this.#blocks);
    if (wantsPool) {
      this.poolAskedAt.push(start);
    }
    if (!isExplicit && start + 1 >= this.height) {
      return messageOf([numberMember('current_height', this.height), numberMember('start_height', 0), ok]);
    }
    const blocks = this.#blocks.slice(start, start + this.perAnswer);
    return messageOf([
      sectionsMember('blocks', blocks.length, Buffer.concat(blocks.map((block) => block.section))),
      numberMember('current_height', this.height),
      sectionsMember('output_indices', blocks.length, Buffer.concat(blocks.map(({ indices }) => indices))),
      ...[numberMember('start_height', start), ok],
    ]);
  }

  #grow({ transactions = [], reward = [strangeOutput(this.height)] }: BlockOrder): void {
    const { height } = this;
    const extra = bytes(1, transactionKey(0));
    const prefix = bytes(
      ...[2, varint(height + 60), 1, 0xff, varint(height), varint(reward.length)],
      ...[...reward.map(writeOutput), varint(extra.length), extra],
    );
    const previous = this.#blocks.at(-1)?.hash ?? key(0);
    const time = varint(1_767_225_600 + 120 * height);
    const rewardHash = hashOf(hashOf(prefix), hashOf(0), key(0));
    const header = bytes(1, 1, time, previous, Buffer.alloc(4, this.#salt));
    this.#add(header, bytes(prefix, 0), rewardHash, transactions, reward.length);
  }

  #add(
    header: Buffer,
    reward: Uint8Array,
    rewardHash: Buffer,
    transactions: readonly MadeTransaction[],
    rewarded: number,
  ): void {
    const hashes = transactions.map(({ hash }) => hash);
    const hashed = bytes(header, treeHash([rewardHash, ...hashes]), varint(1 + hashes.length));
    const sections = transactions.map(({ blob }) =>
      section(textMember('blob', blob), textMember('prunable_hash', prunableHash)),
    );
    const block = textMember('block', bytes(header, reward, varint(hashes.length), ...hashes));
    const indicesOf = (count: number) => section(numbersMember('indices', this.height * 1_000, count));
    const indices = [indicesOf(rewarded), ...transactions.map(({ outputs }) => indicesOf(outputs))];
    this.#blocks.push({
      hash: hashOf(varint(hashed.length), hashed),
      section:
        sections.length > 0
          ? section(
              block,
              ['pruned', 11, Uint8Array.of(1)],
              sectionsMember('txs', sections.length, bytes(...sections)),
            )
          : section(block),
      indices: section(sectionsMember('indices', indices.length, bytes(...indices))),
    });
  }
}

/** Where the answer to a wallet that knows those blocks begins. */
function placeIn(request: Uint8Array, blocks: readonly MadeBlock[]) {
  let start = 0;
  let isExplicit = false;
  let wantsPool = false;
  const reader = new MessageReader(request);
  reader.section((name, kind) => {
    if (name === 'start_height') {
      const height = reader.number(kind);
      isExplicit = height > 0;
      start = isExplicit ? height : start;
    } else if (name === 'requested_info') {
      wantsPool = reader.number(kind) > 0;
    } else if (name === 'block_ids') {
      const end = reader.textEnd();
      for (let { at } = reader; at < end && !isExplicit && start === 0; at += 32) {
        const known = request.subarray(at, at + 32);
        start = Math.max(
          0,
          blocks.findIndex(({ hash }) => hash.equals(known)),
        );
      }
    }
    return false;
  });
  return { start, isExplicit, wantsPool };
}

function numbersMember(name: string, first: number, count: number): Parameters<typeof messageOf>[0][number] {
  const numbers = Array.from({ length: count }, (_, index) => numberMember('', first + index)[2]);
  return [name, 0x85, bytes(size(count), ...numbers)];
}

/** Of a block's transactions: pairs are hashed, and pairs of these. */
function treeHash(hashes: readonly Buffer[]): Buffer {
  const [first = key(0), second] = hashes;
  if (!second) {
    return first;
  }
  let full = 1;
  while (full * 2 < hashes.length) {
    full *= 2;
  }
  const alone = 2 * full - hashes.length;
  let row = [...hashes.slice(0, alone), ...pairsOf(hashes.slice(alone))];
  while (row.length > 1) {
    row = pairsOf(row);
  }
  return row[0] ?? first;
}

function pairsOf(hashes: readonly Buffer[]): Buffer[] {
  return hashes.flatMap((hash, index) => (index % 2 === 0 ? hashOf(hash, hashes[index + 1] ?? key(0)) : []));
}
