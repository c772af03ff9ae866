export const ShellMessages = {
  home: 'Home',
  network: 'Network',
  browser: 'Browser',

  tryAgain: 'Try again',
} as const;
