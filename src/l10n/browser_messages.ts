/*
 * Supplies the wording for a dApp browser: bookmarks, tabs, page dialogs and load failures. Texts
 * that name a chain, site, tab or bookmark are functions that insert the caller's string
 * unchanged. The failures group maps each kind of failure to a function returning a title and
 * message pair, so a caller picks the kind, calls it and shows both parts.
 */
import { plural } from './plural';

/**
 * Shared by the crashed and ended failures, so an edit here changes both. It has no `as const`, so
 * its fields stay writable in the type.
 */
const stopped = {
  title: 'This page has stopped',
  message: 'Load it again to go on. What you typed into it may be lost.',
};

export const BrowserMessages = {
  title: 'Browser',
  dAppsOf: (chain: string) => `${chain} dApps`,
  addDApp: 'Add dApp',
  editDApp: 'Edit dApp',
  addressHint: 'Enter a dApp address',
  notAnAddress: "That doesn't look like a web address.",
  emptyTitle: 'No dApps yet',
  emptyBody: (chain: string) =>
    `Add a dApp address and it will appear here, ready to connect to your ${chain} wallet.`,
  name: 'Name',
  nameHint: 'Zano Explorer',
  address: 'Address',
  save: 'Save',
  edit: 'Edit',
  remove: 'Remove',
  cancel: 'Cancel',
  undo: 'Undo',
  removeTitle: 'Remove bookmark?',
  saved: 'Saved to dApps',

  leave: 'Leave the browser',
  notSecure: 'Not secure',
  tabs: 'Tabs',
  openTabs: 'Open tabs',
  back: 'Back',
  forward: 'Forward',
  reload: 'Reload',
  stop: 'Stop',
  saveToDApps: 'Save to dApps',
  removeFromDApps: 'Remove from dApps',
  more: 'More',
  newTab: 'New tab',
  share: 'Share',
  copyLink: 'Copy link',
  linkCopied: 'Link copied',
  openOutside: 'Open in system browser',
  closeTab: 'Close tab',
  // Names the tab in the label, so several close buttons can be told apart: 'News' gives 'Close
  // News'.
  closeTabOf: (title: string) => `Close ${title}`,
  linkNotOpened: "Couldn't open that link.",
  filesTooLarge: 'No more than 32 MB can be uploaded at once.',
  goToAddress: 'Go to address',
  go: 'Go',

  repeatTitle: 'Send it again?',
  // Warns before a resend because repeating a submitted form can repeat its effect, such as
  // placing an order twice.
  repeatBody: (site: string) =>
    `To show this page again, what you sent to ${site} has to be sent once more. An order would then count twice.`,
  repeat: 'Send again',

  ok: 'OK',
  pageSays: (site: string) => `${site} says`,
  choose: 'Choose',
  tryAgain: 'Try again',
  failures: {
    // Builds a new object on each call, with the site in the message only; the title stays fixed.
    certificate: (site: string) => ({
      title: "This site can't prove who it is",
      message: `Somebody could be posing as ${site}. The page stays closed, and nothing was sent there.`,
    }),
    // Needs no site, yet remains a function so that it is called like the entries that do.
    offline: () => ({
      title: 'No connection',
      message: "Check this device's connection, then try again.",
    }),
    notFound: (site: string) => ({
      title: 'Site not found',
      message: `${site} wasn't found. Check the address for a typing mistake, and this device's connection.`,
    }),
    unreachable: (site: string) => ({
      title: "This site doesn't answer",
      message: `${site} can't be reached right now. Please try again in a while.`,
    }),
    expired: () => ({
      title: 'This page has expired',
      message: 'It was the answer to something that you had sent. Nothing was sent again.',
    }),
    // Returns the shared object itself, not a copy, so changing the result would also change what
    // ended returns.
    crashed: () => stopped,
    ended: () => stopped,
    noBrowser: () => ({
      title: 'No browser found',
      message: 'dApps need Chromium, Chrome or Edge on this device. Install one of them, then try again.',
    }),
  },

  xBrowserRemoveConfirmBody: (name: string) => `${name} will be removed from your dApps.`,
  xBrowserRemoved: (name: string) => `${name} removed`,
  // Both forms are built before plural runs. The singular has a literal 1, so it suits only a
  // count of one; a count of 3 makes the other form 'Resume 3 open tabs'.
  xBrowserResumeTabs: (count: number) =>
    plural(count, { one: 'Resume 1 open tab', other: `Resume ${count} open tabs` }),
} as const;
