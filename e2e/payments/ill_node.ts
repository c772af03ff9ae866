/*
 * Gives a node random faults and a way back to health. The troubles add up, since a new fault
 * keeps those of other names, until cure clears faults and lag and restores the methods as they
 * were when illNode was called.
 */
import type { HttpServer } from '../../practice/servers/http_server';
import type { RpcMethods } from '../../practice/servers/json_rpc';
import type { ChainNode } from '../../practice/servers/local_server';
import type { Trouble } from './payment_world';

type Node = HttpServer & ChainNode & { blocksBehind: number; readonly methods: RpcMethods };

/**
 * A lost answer is listed twice, so it makes up two of five draws.
 */
const faults = [
  { losesAnswer: true },
  { losesAnswer: true },
  { status: 503 },
  { status: 403 },
  { status: 504 },
];

/** What happens to every node that is asked over HTTP. `asked` are methods or paths; what is listed twice fails more often. */
export function illNode(node: Node, asked: readonly string[]) {
  const usual = { ...node.methods };
  const cure = () => {
    node.faults = {};
    node.blocksBehind = 0;
    // Emptied in place first, so that methods added since are gone too; assigning alone would
    // leave them.
    for (const name of Object.keys(node.methods)) {
      delete node.methods[name];
    }
    Object.assign(node.methods, usual);
  };
  const troubles: readonly Trouble[] = [
    [
      'a fault',
      (random) => {
        const name = asked[random(asked.length)] ?? '';
        const fault = faults[random(faults.length)] ?? {};
        node.faults = { ...node.faults, [name]: fault };
        return `${name} ${JSON.stringify(fault)}`;
      },
    ],
    [
      'a node that lags',
      (random) => {
        node.blocksBehind = random(4);
        return node.blocksBehind;
      },
    ],
    ['a cure', cure],
  ];
  return {
    cure,
    loseAnswersTo(name: string): void {
      node.faults = { ...node.faults, [name]: { losesAnswer: true } };
    },
    troubles,
  };
}
