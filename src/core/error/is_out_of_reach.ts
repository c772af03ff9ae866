/** Whether the folder of all data is gone, such as with the disk that has it. Stores give a code, engines only a text. */
export function isOutOfReach(error: unknown): boolean {
  const code = error instanceof Error && 'code' in error ? error.code : null;
  return code === 'OutOfReach' || /data folder is out of reach/.test(`${error}`);
}
