import { Activity, type ReactNode, useState } from 'react';

interface KeptViewProps {
  readonly isShown: boolean;
  readonly children: ReactNode;
}

/** Comes when it is first shown, and from then on stays as it was left. */
export function KeptView({ isShown, children }: KeptViewProps) {
  const [wasShown, setWasShown] = useState(isShown);
  if (isShown && !wasShown) {
    setWasShown(true);
  }
  return (isShown || wasShown) && <Activity mode={isShown ? 'visible' : 'hidden'}>{children}</Activity>;
}
