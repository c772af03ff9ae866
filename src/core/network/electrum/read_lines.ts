/** More than any answer needs. Without an end a server could fill the memory. */
const longestLine = 64 * 1024 * 1024;

/**
 * The lines of a UTF-8 stream, wherever its chunks begin and end; bytes that are no UTF-8 are an error, and so is a
 * line above 64 MiB. A line break of two characters gives an empty line in between.
 */
export async function* readLines(chunks: AsyncIterable<Uint8Array>): AsyncGenerator<string, void> {
  const decoder = new TextDecoder('utf-8', { fatal: true });
  let line = '';
  for await (const chunk of chunks) {
    const [end = '', ...next] = decoder.decode(chunk, { stream: true }).split(/[\r\n]/);
    line += end;
    if (line.length > longestLine) {
      throw new RangeError('a line is longer than 64 MiB');
    }
    for (const start of next) {
      yield line;
      line = start;
    }
  }
  yield line + decoder.decode();
}
