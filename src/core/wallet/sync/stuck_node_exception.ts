import { NetworkException } from '../../error/exceptions';

/** The node answers, but has heard of no new block for too long. */
export class StuckNodeException extends NetworkException {}
