import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { blake2b } from '@noble/hashes/blake2.js';
import { bytesToHex } from '@noble/hashes/utils.js';
import { SaplingParamsFetcher } from '#/core/wallet/zcash/sapling_params_fetcher';
import { HostFileSystem } from '#/platform/files/host_file_system';
import { hostHttpClients } from '#/platform/http/host_http_client';
import { startLocalHost } from '../host/testing/local_host';
import type { Bench } from './bench';

/** As long as the larger one of the genuine files. */
const content = new Uint8Array(47_958_396).fill(7);
const digest = bytesToHex(blake2b(content));

export default [
  {
    name: 'Sapling parameters from a local mirror',
    unit: 'ms',
    allowed: 5000,
    async run() {
      const mirror = createServer((_, response) => response.end(content));
      await new Promise<void>((resolve) => mirror.listen(0, '127.0.0.1', resolve));
      const url = `http://127.0.0.1:${(mirror.address() as AddressInfo).port}/spend`;
      const host = await startLocalHost();
      try {
        const link = await host.connect();
        const fetcher = new SaplingParamsFetcher(
          {
            files: new HostFileSystem(link),
            http: hostHttpClients(link.services.http),
            paramFiles: [{ name: 'spend', size: content.length, digest, mirrors: [url] }],
          },
          '/support/.zcash-params',
        );
        const start = performance.now();
        await fetcher.fetch();
        return performance.now() - start;
      } finally {
        await host.stop();
        mirror.close();
      }
    },
  },
] satisfies Bench[];
