export const HistoryMessages = {
  historyDaysAgo: (days: number) => `${days}d ago`,
  historyHoursAgo: (hours: number) => `${hours}h ago`,
  historyMinutesAgo: (minutes: number) => `${minutes}m ago`,
  historySwapPair: (from: string, to: string) => `${from} → ${to}`,
} as const;
