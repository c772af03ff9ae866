import type { MouseEventHandler, Ref } from 'react';
import type { Icon } from '../icons/create_icon';

interface IconButtonProps {
  /** Spoken, and shown to a mouse that rests on the icon. */
  readonly label: string;
  readonly icon: Icon;
  readonly size?: number;
  /** One that composes "icon-button". */
  readonly className?: string;
  readonly viewKey?: string;
  /** Left out: the button is disabled. */
  readonly onPressed?: MouseEventHandler<HTMLButtonElement>;
  readonly ref?: Ref<HTMLButtonElement>;
}

export function IconButton({
  label,
  icon: ButtonIcon,
  size,
  className = 'icon-button',
  viewKey,
  onPressed,
  ref,
}: IconButtonProps) {
  return (
    <button
      ref={ref}
      type="button"
      className={className}
      disabled={!onPressed}
      title={label}
      aria-label={label}
      data-key={viewKey}
      data-ripple
      onClick={onPressed}
    >
      <ButtonIcon size={size} />
    </button>
  );
}
