import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { AppStorage } from '../../core/AppStorage';
import { captureSession } from '../../core/loading/captureSession';
import { AppMarketConfig } from '../../core/market/AppMarketConfig';
import { StorageKeys } from '../../core/StorageKeys';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { BillSubType } from '../BillSubType';
import { BillApiSvc } from '../editor/BillApiSvc';

const MALL_OPEN = 2;
const BILL_TYPES: Partial<Record<BillSubType, number>> = {
  [BillSubType.PURCHASE]: 1,
  [BillSubType.PURCHASE_ORDER]: 2,
};

/** Goods that came in get their descriptions for the online store, or the user hears that they could. */
export async function dealGoodsPreview(id: number, subtype?: BillSubType) {
  const request = { id, billType: (subtype && BILL_TYPES[subtype]) ?? '' };
  const isSameSession = captureSession();
  const mallState = await AppMarketConfig.syncGetOsmState().catch(() => undefined);
  if (!isSameSession() || Number(mallState) !== MALL_OPEN) return;
  if (stores.commonStore.systemParam.enable_ai_img_gen_txt === '1') {
    try {
      const { data } = await BillApiSvc.needGenAIDesc(request);
      if (data?.val === true) await BillApiSvc.genAIDesc(request);
    } catch (error) {
      showError(error);
    }
    return;
  }
  const key = StorageKeys.SHOW_AI_DESC_AD;
  if (await AppStorage.load({ key }).catch(() => false)) return;
  await AppStorage.save({ key, data: true });
  AppAlert.alert(t('goodsDescriptions'), t('goodsDescriptionsAd'), [
    { text: t('cancel') },
    { text: t('generate'), onPress: () => BillApiSvc.genAIDesc(request).catch(showError) },
  ]);
}
