import type { WebAnswer, WebViewEvent } from '#/platform/web_views/web_views_host';
import type { CameraGrants } from './camera_grants';
import type { PageFrame, PageFrames } from './page_frames';
import type { WebDocument } from './web_document';

type CaptureEvent = Extract<WebViewEvent, { kind: 'capture' }>;

interface PageCapturesParts {
  readonly grants: CameraGrants;
  readonly frames: PageFrames;
  /** Of its page itself, around all others. */
  readonly mainFrame: () => string;
  readonly ask: (event: Omit<CaptureEvent, 'question'>, take: (answer: WebAnswer) => void) => void;
}

/** Documents of one page that want to see through the camera. Each call asks the app anew, and nothing is ever heard. */
export class PageCaptures {
  readonly #parts: PageCapturesParts;

  constructor(parts: PageCapturesParts) {
    this.#parts = parts;
  }

  async offer(frame: PageFrame, document: WebDocument, values: readonly unknown[]): Promise<void> {
    const [id, wantsToSee, wantsToHear] = values;
    const { grants, frames, mainFrame, ask } = this.#parts;
    const { number } = frame;
    const { origin, isMainFrame } = document;
    const page = await frames.find(mainFrame())?.document.catch(() => null);
    const pageOrigin = page?.origin ?? null;
    ask(
      {
        kind: 'capture',
        document: { number, origin, isMainFrame },
        pageOrigin,
        resources: [
          ...(wantsToSee ? ['camera' as const] : []),
          ...(wantsToHear ? ['microphone' as const] : []),
        ],
      },
      async (answer) => {
        // The frame, or the page around it, may have gone on while somebody thought about it.
        const isAllowed =
          answer === true && !wantsToHear && pageOrigin !== null && frames.find(number) === frame;
        const isOpen =
          isAllowed &&
          (await grants.give(pageOrigin, frame).then(
            () => true,
            () => false, // The browser has ended, and the page with it.
          ));
        document.tell('capture', id, isOpen);
      },
    );
  }
}
