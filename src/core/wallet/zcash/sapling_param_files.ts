import { apiEndpoint } from '#/config/deployment';

/** A file by which the Sapling pool is proven. */
export interface SaplingParamFile {
  readonly name: string;
  /** In bytes. */
  readonly size: number;
  /** BLAKE2b-512, in hexadecimal. */
  readonly digest: string;
  /** Where it lies, in the order in which they are tried. The digest keeps them honest. */
  readonly mirrors: readonly string[];
}

export const saplingParamFiles: readonly SaplingParamFile[] = [
  {
    name: 'sapling-spend.params',
    size: 47_958_396,
    digest:
      '8270785a1a0d0bc77196f000ee6d221c9c9894f55307bd9357c3f0105d31ca63' +
      '991ab91324160d8f53e2bbd3c2633a6eb8bdf5205d822e7f3f73edac51b2b70c',
    mirrors: [
      `${apiEndpoint}/zcash/params/sapling-spend.params`,
      'https://arweave.net/l9YZ_NAT-BVUmAr6619gPB-gkYbhqS4X3LaSNHODG3w',
    ],
  },
  {
    name: 'sapling-output.params',
    size: 3_592_860,
    digest:
      '657e3d38dbb5cb5e7dd2970e8b03d69b4787dd907285b5a7f0790dcc8072f60b' +
      'f593b32cc2d1c030e00ff5ae64bf84c5c3beb84ddc841d48264b4a171744d028',
    mirrors: [
      `${apiEndpoint}/zcash/params/sapling-output.params`,
      'https://arweave.net/gU3OHUYTQm5upHoBVkAk8uO1ZUEIqV7WE5A0tq19BUQ',
    ],
  },
];
