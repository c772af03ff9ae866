import { AppException } from '#/core/error/exceptions';

/** A change of the duress mode was refused or failed, and all is as before. */
export class DuressException extends AppException {
  constructor(options?: ErrorOptions) {
    super('Duress mode could not be changed.', options);
  }
}
