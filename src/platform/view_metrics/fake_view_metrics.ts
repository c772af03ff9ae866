import { ValueNotifier } from '#/toolkit/change_notifier';
import type { ViewMetricsValue } from './view_metrics';

export class FakeViewMetrics extends ValueNotifier<ViewMetricsValue> {
  constructor() {
    super({
      safeArea: { top: 0, right: 0, bottom: 0, left: 0 },
      keyboardHeight: 0,
    });
  }
}
