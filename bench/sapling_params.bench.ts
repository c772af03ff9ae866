/*
 * Measures how long the fetcher takes to get a parameter file of full size through the local host.
 * A local mirror answers every request with the same bytes, so the speed of the internet plays no
 * part. Mirror and host are new for each run.
 */
import { createServer } from 'node:http';
import { blake2b } from '@noble/hashes/blake2.js';
import { bytesToHex } from '@noble/hashes/utils.js';
import { SaplingParamsFetcher } from '#/core/wallet/zcash/sapling_params_fetcher';
import { HostFileSystem } from '#/platform/files/host_file_system';
import { hostHttpClients } from '#/platform/http/host_http_client';
import { listening } from '../host/testing/listening';
import { startLocalHost } from '../host/testing/local_host';
import type { Bench } from './bench';
import { timed } from './timed';

/** As long as the larger one of the genuine files. */
const content = new Uint8Array(47_958_396).fill(7);
/**
 * Taken from the content itself, as is the size below, so the fetcher's description of the file
 * stays right if the content changes. It is computed once, outside the timed part.
 */
const digest = bytesToHex(blake2b(content));

export default [
  {
    name: 'Sapling parameters from a local mirror',
    unit: 'ms',
    allowed: 5000,
    async run() {
      const mirror = await listening(createServer((_, response) => response.end(content)));
      const url = `http://127.0.0.1:${mirror.port}/spend`;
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
        // Has to be awaited here, or the host and the mirror would stop during the download.
        return await timed(() => fetcher.fetch());
      } finally {
        await host.stop();
        await mirror.close();
      }
    },
  },
] satisfies Bench[];
