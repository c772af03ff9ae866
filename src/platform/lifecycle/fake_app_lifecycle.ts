import { LifecycleTrack } from './lifecycle_track';

/** A test calls `moveTo`; the states on the way are told as on a device. */
export class FakeAppLifecycle extends LifecycleTrack {
  constructor() {
    super('resumed');
  }
}
