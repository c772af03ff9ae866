import { ChannelError, MissingChannelError } from '../channels/channels';
import { DatabaseError } from '../databases/databases';
import { EngineEndedError } from '../engines/engines';
import { FileSystemError } from '../files/file_system';
import { HttpFailure } from '../http/http_client';
import { SecretStoreError } from '../secret_store/secret_store';
import { SocketFailure } from '../sockets/sockets';

/** Errors that keep their class when they cross from one process or worker to another. */
export const errorClasses: Readonly<Record<string, { readonly prototype: Error }>> = {
  ChannelError,
  DatabaseError,
  EngineEndedError,
  FileSystemError,
  HttpFailure,
  MissingChannelError,
  RangeError,
  SecretStoreError,
  SocketFailure,
  SyntaxError,
  TypeError,
};
