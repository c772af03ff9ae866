let isApproved = false;

/**
 * The user has agreed that a wallet opens whose history recovery has not ended. It counts for one unlock; without
 * it such a wallet leads back to onboarding.
 */
export const recoveryOpenApproved = {
  set(): void {
    isApproved = true;
  },

  take(): boolean {
    const wasApproved = isApproved;
    isApproved = false;
    return wasApproved;
  },
};
