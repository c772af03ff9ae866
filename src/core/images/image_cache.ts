import { bytesToHex } from '@noble/hashes/utils.js';
import type { Device } from '#/platform/device';
import { HttpFailure } from '#/platform/http/http_client';
import { token } from '#/toolkit/locator';
import { errorType } from '../utils/error_type';
import { AppLogger } from '../utils/logger';

const timeoutMs = 10_000;
/** With more than this the folder is emptied at the next start. */
const mostFiles = 500;

/** What is in memory, by the pictures' addresses in the network. */
interface Pictures {
  readonly loaded: Map<string, string | null>;
  readonly loading: Map<string, Promise<string | null>>;
}

const noPictures = (): Pictures => ({ loaded: new Map(), loading: new Map() });

/** Pictures from the network, each fetched once and kept on the device. The page itself may not fetch them. */
export class ImageCache {
  readonly #http;
  readonly #files;
  /** Others take their place when all are forgotten, so that what was on its way then leaves no trace. */
  #pictures = noPictures();
  #folder: Promise<string> | null = null;

  constructor({ http, files }: Pick<Device, 'http' | 'files'>) {
    this.#http = http({ connectTimeout: timeoutMs, receiveTimeout: timeoutMs });
    this.#files = files;
  }

  /** What `load` gave before; null when it gave nothing or was never asked. */
  loaded(url: string): string | null {
    return this.#pictures.loaded.get(url) ?? null;
  }

  /** An address for an image element, or null. A server that couldn't be reached is asked again the next time. */
  async load(url: string): Promise<string | null> {
    const pictures = this.#pictures;
    const loaded = pictures.loaded.get(url);
    if (loaded !== undefined) {
      return loaded;
    }
    let loading = pictures.loading.get(url);
    if (!loading) {
      loading = this.#load(url, pictures).finally(() => pictures.loading.delete(url));
      pictures.loading.set(url, loading);
    }
    return loading;
  }

  /** Forgets all pictures: in memory at once, those on the screen included, then on the disk. */
  async clear(): Promise<void> {
    const addresses = [...this.#pictures.loaded.values()];
    this.#pictures = noPictures();
    this.#folder = null;
    for (const address of addresses) {
      if (address) {
        URL.revokeObjectURL(address);
      }
    }
    await this.#files.deleteTree(this.#folderPath);
  }

  async #load(url: string, pictures: Pictures): Promise<string | null> {
    try {
      const bytes = (await this.#read(url)) ?? (await this.#fetch(url, pictures));
      if (pictures !== this.#pictures) {
        return null;
      }
      const address = bytes && URL.createObjectURL(new Blob([bytes.slice()]));
      pictures.loaded.set(url, address);
      return address;
    } catch (error) {
      if (error instanceof HttpFailure && error.kind === 'badResponse') {
        pictures.loaded.set(url, null);
      }
      return null;
    }
  }

  async #fetch(url: string, pictures: Pictures): Promise<Uint8Array | null> {
    const { body, headers } = await this.#http.sendForBytes({ url });
    if (!headers['content-type']?.startsWith('image/')) {
      return null;
    }
    await this.#write(url, body, pictures);
    return body;
  }

  async #read(url: string): Promise<Uint8Array | null> {
    try {
      const path = await this.#pathOf(url);
      return (await this.#files.exists(path)) ? await this.#files.readBytes(path) : null;
    } catch (error) {
      AppLogger.w(`Images: a stored picture could not be read (${errorType(error)}).`);
      return null;
    }
  }

  async #write(url: string, bytes: Uint8Array, pictures: Pictures): Promise<void> {
    try {
      const path = await this.#pathOf(url);
      if (pictures === this.#pictures) {
        await this.#files.writeBytes(path, bytes);
      }
    } catch (error) {
      AppLogger.w(`Images: a picture could not be stored (${errorType(error)}).`);
    }
  }

  async #pathOf(url: string): Promise<string> {
    this.#folder ??= this.#prepareFolder();
    const hash = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(url));
    return `${await this.#folder}/${bytesToHex(new Uint8Array(hash))}`;
  }

  get #folderPath(): string {
    return `${this.#files.folders.temporary}/images`;
  }

  async #prepareFolder(): Promise<string> {
    const folder = this.#folderPath;
    await this.#files.makeFolder(folder);
    if ((await this.#files.list(folder)).length > mostFiles) {
      await this.#files.deleteTree(folder);
      await this.#files.makeFolder(folder);
    }
    return folder;
  }
}

export const imageCacheToken = token<ImageCache>('ImageCache');
