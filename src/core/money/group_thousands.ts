/** "1234567" → "1,234,567" */
export function groupThousands(digits: string): string {
  // A comma goes wherever a multiple of three digits remains; `\B` keeps it from the front of
  // "123456".
  return digits.replace(/\B(?=(?:\d{3})+$)/g, ',');
}
