/*
 * Wraps the round header button with a chevron and a spoken label for going back; a page may
 * replace both, while `onTap` decides what going back does.
 */
import { KitMessages } from '#/l10n/kit_messages';
import type { Icon } from '../icons/create_icon';
import { ChevronLeftIcon } from '../icons/first_icons';
import { HeaderCircleButton } from './header_circle_button';

interface BackButtonProps {
  readonly onTap: () => void;
  readonly viewKey: string;
  /**
   * A component, not an element, because the button itself draws it at size 22.
   */
  readonly icon?: Icon;
  readonly label?: string;
}

/** The way back, in the upper corner of a page. */
export function BackButton({
  onTap,
  viewKey,
  icon: ButtonIcon = ChevronLeftIcon,
  label = KitMessages.back,
}: BackButtonProps) {
  return (
    <HeaderCircleButton semanticLabel={label} viewKey={viewKey} onTap={onTap}>
      <ButtonIcon size={22} />
    </HeaderCircleButton>
  );
}
