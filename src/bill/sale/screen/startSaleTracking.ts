import { ScreenScale } from '../../../components/theme/ScreenScale';
import type { SaleEditorStore } from '../SaleEditorStore';

/** Reports how and from where a sale begins; by default it follows another one on the same screen. */
export function startSaleTracking(
  store: SaleEditorStore,
  origin: { mode?: string; entry?: string } = { mode: 'new', entry: 'other' },
) {
  const ui = ScreenScale.isLandscape() ? 'legacy_landscape' : 'legacy_portrait';
  store.tracking.initSaleTracking({ ...origin, ui });
}
