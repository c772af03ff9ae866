import type { ShareRequest, ShareSheet } from './share_sheet';

export class FakeShareSheet implements ShareSheet {
  answer: 'shared' | 'dismissed' | 'copied' | Error = 'shared';
  readonly requests: ShareRequest[] = [];

  async share(request: ShareRequest): Promise<'shared' | 'dismissed' | 'copied'> {
    this.requests.push(request);
    if (this.answer instanceof Error) {
      throw this.answer;
    }
    return this.answer;
  }
}
