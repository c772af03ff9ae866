import { isJsonObject } from '../../utils/json_object';
import { textsIn } from './texts_in_json';

/** What the user had taken out of the backup lies in these objects of the account. */
export interface DoomedNote {
  /** The generation that holds all else of what they held. */
  readonly successorId: string;
  readonly generations: readonly string[];
  readonly keysets: readonly string[];
}

export function doomedNoteIn(json: unknown): DoomedNote | null {
  return isJsonObject(json) && typeof json.successorId === 'string'
    ? {
        successorId: json.successorId,
        generations: textsIn(json.generations),
        keysets: textsIn(json.keysets),
      }
    : null;
}
