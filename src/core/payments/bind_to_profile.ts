import type { ActiveProfile } from '../profile/active_profile';

/** What the result is given runs in the profile that is loaded now: at once, or as soon as it is loaded again. */
export function bindToProfile(profile: ActiveProfile): (work: () => Promise<void>) => Promise<void> {
  const { generation, id } = profile;
  // While it is being loaded again, its services are not yet its own.
  const isLoaded = () => profile.id === id && (profile.generation === generation || !profile.changing);
  return async (work) => {
    if (!isLoaded()) {
      await new Promise<void>((resolve) => {
        const cancel = profile.addListener(() => {
          if (isLoaded()) {
            cancel();
            resolve();
          }
        });
      });
    }
    await work();
  };
}
