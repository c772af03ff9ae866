/** Behind the icons of settings rows. */
export const tileColors = {
  blue: '#1d5f8a',
  green: '#1f6b4a',
  teal: '#155e63',
  violet: '#4f4391',
  amber: '#7a5a12',
  grey: '#3c4356',
  red: '#e5484d33',
} as const;
