import styles from './onboarding_step_header.module.css';

interface OnboardingStepHeaderProps {
  readonly title: string;
  readonly subtitle: string;
}

/** Stands where the PIN steps have their title, so that it doesn't jump from one step to the next. */
export function OnboardingStepHeader({ title, subtitle }: OnboardingStepHeaderProps) {
  return (
    <div>
      <h1 className={styles.title} tabIndex={-1} data-takes-focus>
        {title}
      </h1>
      <p className={styles.subtitle}>{subtitle}</p>
    </div>
  );
}
