import type { PinCooldown } from '#/core/security/pin_cooldown';
import { PinCodeBody } from '#/design_system/pin/pin_code_body';
import { BackAppBar } from '#/design_system/steps/back_app_bar';
import { GlassScaffold } from '#/design_system/surfaces/glass_scaffold';
import { SecurityMessages } from '#/l10n/security_messages';
import { UnlockMessages } from '#/l10n/unlock_messages';

interface ChangePinViewProps {
  readonly step: keyof typeof SecurityMessages.pinSteps;
  /** Why the last change was refused, and how long the next one has to wait. Both are told at the first step. */
  readonly error: string | null;
  readonly cooldown: PinCooldown | null;
  readonly isWorking: boolean;
  readonly onCompleted: (pin: string) => void;
}

export function ChangePinView({ step, error, cooldown, isWorking, onCompleted }: ChangePinViewProps) {
  const { title, subtitle } = SecurityMessages.pinSteps[step];
  const isFirst = step === 'current';
  // Still there when a wait has been counted down: one second would pass unread.
  const shownError = isFirst ? error : null;
  return (
    <GlassScaffold appBar={<BackAppBar />}>
      <PinCodeBody
        key={step}
        title={title}
        subtitle={shownError ?? subtitle}
        isError={shownError !== null}
        cooldown={isFirst ? cooldown : null}
        isNew={!isFirst}
        busyLabel={isWorking ? UnlockMessages.verifying : undefined}
        onCompleted={onCompleted}
      />
    </GlassScaffold>
  );
}
