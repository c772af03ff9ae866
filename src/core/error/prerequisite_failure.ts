import { Failure } from './failures';

/** The proving files that a payment from or to the older shielded pool needs could not be had. */
export class PrerequisiteFailure extends Failure {
  override localizedMessage(): string {
    return "The Sapling parameters couldn't be downloaded. Tap Confirm to try again — if it keeps failing, try another network, such as mobile data.";
  }
}
