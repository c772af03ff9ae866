import { ChannelError, MissingChannelError } from '../channels/channels';
import { DatabaseError } from '../databases/databases';
import { EngineEndedError } from '../engines/engines';
import { FileSystemError } from '../files/file_system';
import { HttpFailure } from '../http/http_client';
import { SecretStoreError } from '../secret_store/secret_store';
import { SocketFailure } from '../sockets/sockets';

interface ErrorClass {
  readonly name: string;
  readonly prototype: Error;
}

const known: Record<string, Pick<ErrorClass, 'prototype'>> = {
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

/** Errors that keep their class when they cross from one process or worker to another. */
export const errorClasses: Readonly<typeof known> = known;

/** For layers above this one: who can tell a class from others has loaded its module, which registers it. */
export function registerErrorClasses(classes: readonly ErrorClass[]): void {
  for (const errorClass of classes) {
    known[errorClass.name] = errorClass;
  }
}
