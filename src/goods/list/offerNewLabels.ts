import { FlashNotice } from '../../components/popup/FlashNotice';
import { plus } from '../../core/numbers/DecimalMath';
import { t } from '../../core/texts/i18n';
import { frontNavigation } from '../../navigation/frontNavigation';
import { GoodsApi } from '../GoodsApi';

const READING_MS = 8000;

/** Pieces whose price has changed hang there with the former one: a line leads to their labels. */
export async function offerNewLabels(tenantSpuIds: readonly (number | string)[]) {
  // Without its answer there is nothing to offer.
  const stock = await GoodsApi.fetchGoodsInventory(tenantSpuIds).catch(() => ({}));
  const pieces = Object.entries(stock).flatMap(([sku, known]): [string, number][] =>
    known && known.stockNum > 0 ? [[sku, known.stockNum]] : [],
  );
  if (!pieces.length) return;
  const spuIds = new Set(pieces.map(([sku]) => sku.split('_')[0]));
  const labels = { SPUID: [...spuIds].join(), details: Object.fromEntries(pieces) };
  FlashNotice.info({
    message: t('printNewLabels', { num: plus(0, ...pieces.map(([, num]) => num)) }),
    duration: READING_MS,
    onPress: () => frontNavigation.navigate('PrintBarcodeScreen', labels),
  });
}
