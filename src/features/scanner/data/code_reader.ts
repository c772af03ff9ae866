export type CodeReaderAnswer = { readonly text: string | null } | { readonly error: string };

/** Finds codes in pictures, on a thread of its own. Keep one only while the scanner is open: it takes megabytes. */
export class CodeReader {
  readonly #worker = new Worker(new URL('./code_reader_worker.ts', import.meta.url), {
    type: 'module',
    name: 'codeReader',
  });
  readonly #failure = Promise.withResolvers<never>();

  constructor() {
    this.#worker.onerror = (event) => {
      // Else the page reports it as an error of its own that nobody caught.
      event.preventDefault();
      this.#failure.reject(new Error(event.message ?? 'The code reader could not be loaded'));
    };
  }

  /** The text of the first code, whatever its kind; null when there is none. The picture is used up. */
  async read(picture: ImageBitmap): Promise<string | null> {
    const { port1, port2 } = new MessageChannel();
    const answered = new Promise<CodeReaderAnswer>((resolve) => {
      port1.onmessage = ({ data }) => resolve(data);
    });
    this.#worker.postMessage([picture, port2], [picture, port2]);
    const answer = await Promise.race([answered, this.#failure.promise]);
    port1.close();
    if ('error' in answer) {
      throw new Error(answer.error);
    }
    return answer.text;
  }

  close(): void {
    this.#worker.terminate();
  }
}
