import { onTestFinished, vi } from 'vitest';
import { FileSystemError } from '#/platform/files/file_system';
import { HostFileSystem } from '#/platform/files/host_file_system';

/** The disk of all wallets of a run, which takes nothing while it is full. */
export class FullDisk {
  #mock: { mockRestore(): void } | null = null;

  constructor() {
    onTestFinished(() => this.empty());
  }

  get isFull(): boolean {
    return this.#mock !== null;
  }

  fill(): void {
    this.#mock ??= vi.spyOn(HostFileSystem.prototype, 'writeBytes').mockImplementation(async (path) => {
      throw new FileSystemError('ENOSPC', path, 'ENOSPC: the disk is full');
    });
  }

  empty(): void {
    this.#mock?.mockRestore();
    this.#mock = null;
  }
}
