import { useState } from 'react';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useListenable } from '#/toolkit/use_listenable';

/**
 * For what can wait and would push the home away: it is there from the start, or comes while another page hides the home. It
 * goes at once.
 */
export function useQuietArrival(isWanted: boolean): boolean {
  const isInSight = useListenable(useRouter().location, ({ value }) => value?.path === '/');
  const [isHere, setHere] = useState(isWanted);
  if (isHere !== isWanted && (isHere || !isInSight)) {
    setHere(isWanted);
  }
  return isHere && isWanted;
}
