import { token } from '#/toolkit/locator';
import type { DecoyChanges } from './decoy_changes';

/** Apart from the class, which is loaded when it is needed. */
export const decoyChangesToken = token<DecoyChanges>('DecoyChanges');
