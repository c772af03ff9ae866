import type { HostChannel } from './host_channel';

/** A computer has no motor, so nothing vibrates. */
export const hapticsChannel: HostChannel = {
  name: 'doz.iredarezavovi.ziv/haptics',
  connect: () => ({ vibrate: () => false }),
};
