import { createRoot } from 'react-dom/client';
import { FakeViewMetrics } from '#/platform/view_metrics/fake_view_metrics';
import { writeViewMetrics } from '#/platform/view_metrics/write_view_metrics';
import '../theme/theme.css';
import { startTheme } from '../theme/start_theme';
import { Gallery } from './gallery';

startTheme();
writeViewMetrics(new FakeViewMetrics().value);
const root = document.createElement('div');
document.body.append(root);
createRoot(root).render(<Gallery />);
