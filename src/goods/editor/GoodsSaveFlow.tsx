import { runInAction } from 'mobx';
import { endEditing } from '../../components/form/endEditing';
import { NewbieTaskManager } from '../../components/guide/newbie/NewbieTaskManager';
import { AppAlert } from '../../components/popup/AppAlert';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { PopupHost } from '../../components/popup/PopupHost';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { LocalEventKeys } from '../../core/parameters/LocalSettings';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { listed } from '../../core/texts/punctuation';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { KZError } from '../../net/KZError';
import { offerNewLabels } from '../list/offerNewLabels';
import { CustomerNotRemindAlert } from './CustomerNotRemindAlert';
import { PRICE_FIELDS, type SkuPrices } from './GoodsDetail';
import type { GoodsEditStore } from './GoodsEditStore';
import type { EditedGoods, HandBackParams } from './GoodsHandBack';
import type { Saved } from './GoodsSave';
import { skuPrices, skusWithoutPrice } from './goodsForm';
import { ShopsWithoutGoodsDialog } from './ShopsWithoutGoodsDialog';
import { skuKey } from './skuKey';

/** The answer to a save that would take colours or sizes away of which something is left. */
const LOSES_STOCK = -1102;

const MOST_NAMED = 8;

export interface SaveFlowParams extends Pick<HandBackParams, 'goPurchaseHandler'> {
  /** Hears of the saved goods before the page closes. */
  onAddSuccess?: (result?: EditedGoods) => void;
  key?: string;
}

/** From the tap on "save" to the page that comes after it. */
export class GoodsSaveFlow {
  /** The switch that shares the goods was touched. */
  isChangePublic = false;
  /** Opens the prices by colour and size. */
  editPrices: () => void = () => undefined;

  constructor(
    private readonly store: GoodsEditStore,
    private readonly screen: ScreenProps<SaveFlowParams | undefined>,
  ) {}

  handleIsPublic = async () => {
    endEditing();
    try {
      await this.store.check();
    } catch (error) {
      if ((error as Error).message !== 'remindAlertError') {
        showError(error);
        return;
      }
      PopupHost.show(
        <CustomerNotRemindAlert
          title={t('hint')}
          subTitle={t('notInputInitStockTip')}
          subTip={t('remindAlertErrorTip')}
          showNotRemindKey={LocalEventKeys.GOODS_INIT_STOCK_REMIND}
          onPressConfirm={this.checkIsPublicBeforeSave}
        />,
        { maskClosable: false, animation: false },
      );
      return;
    }
    await this.checkIsPublicBeforeSave();
  };

  private checkIsPublicBeforeSave = async () => {
    const { store } = this;
    if (!(await this.checkMultiPriceIsEmpty())) return;
    const isPublic = Boolean(store.getPropertyFormValue('isPublic'));
    const wasPublic = store.type === 'edit' && !this.isChangePublic;
    const save = () => this.onSaveGoods(false, false);
    if (!isPublic || wasPublic || (await store.saving.handlePublicShopData())) {
      await save();
      return;
    }
    const shops = await withLoading(() => store.saving.findShopsWithoutSpu()).catch(
      () => undefined,
    );
    const shopList = (shops?.data.rows ?? []).filter(({ id }) => id !== stores.commonStore.shopId);
    if (shopList.length) ShopsWithoutGoodsDialog.show({ shopList }, () => undefined, save);
    else await save();
  };

  /** Whether to go on: prices by colour and size are switched on, and some may be missing yet. */
  private checkMultiPriceIsEmpty(): Promise<boolean> {
    const { hasSkuPrices, stashPrices } = this.store;
    const missing = skusWithoutPrice(this.store);
    if (!hasSkuPrices || (stashPrices.size && !missing.length)) return Promise.resolve(true);
    const names = listed(missing.slice(0, MOST_NAMED)) + (missing.length > MOST_NAMED ? '…' : '');
    const message = stashPrices.size
      ? t('skusWithoutPrice', { names })
      : t('Please maintain the specification price');
    return new Promise((resolve) => {
      const maintain = () => {
        resolve(false);
        this.editPrices();
      };
      AppAlert.alert(t('reminder'), message, [
        { text: t('To maintain'), onPress: maintain },
        { text: t('save'), onPress: () => resolve(true) },
      ]);
    });
  }

  /** Saves. With `stay` the page stays, and its caller gets the goods if they were saved. */
  onSaveGoods = async (stay: boolean, option: boolean): Promise<Saved | undefined> => {
    const { store } = this;
    if (!store.isReady || !store.pictures.ensureGoodsImageUploadReady()) return undefined;
    const isNew = store.type === 'add';
    const hasNewPrice = !isNew && isRepriced(store);
    try {
      // The first save has checked already; the stock page begins here.
      if (stay) await store.check().catch(refuseUnlessReminder);
      const saved = await withLoading(() => store.saving.save(stay, option));
      this.isChangePublic = false;
      this.goOn(saved, stay, isNew);
      if (hasNewPrice) offerNewLabels([saved.val]);
      return saved;
    } catch (error) {
      const { extErrorInfo, message } = error as KZError;
      if (extErrorInfo?.subCode !== LOSES_STOCK) {
        showError(error);
        return undefined;
      }
      const whatFollows = store.stock.isCorrected
        ? 'stockTakesNewSpec'
        : 'confirmDeleteHasStockSpecTip';
      const question = `${message}, ${t(whatFollows)}`;
      const isSure = await asyncConfirmAlert({ message: question, showCancelBtn: true });
      if (!isSure) return undefined;
      runInAction(() => {
        store.saving.confirmDeleteHasStockSpec = true;
      });
      return this.onSaveGoods(stay, option);
    }
  };

  private goOn(saved: { val: number; dresCode: string }, stay: boolean, isNew: boolean) {
    const { store, screen } = this;
    const { navigation, route } = screen;
    const { onAddSuccess, goPurchaseHandler, key } = route.params ?? {};
    const { handBack } = store;
    if (onAddSuccess && !stay) {
      if (handBack.isScan) handBack.deliverScanGoodsEditResult(saved, onAddSuccess);
      else if (handBack.isWrStockInDetail) onAddSuccess(handBack.wrGoodsStockinEditResult(saved));
      else onAddSuccess({ goodsId: saved.val });
    }
    // Whoever was told may have closed the page.
    if (stay || handBack.isWrStockInDetail || !navigation.isFocused()) return;
    if (!isNew || handBack.isScan) navigation.goBack();
    else {
      const isOwn =
        stores.shopManageStore.hasMultipleShop && !store.getPropertyFormValue('isPublic');
      const params = { id: saved.val, isOwn, goPurchaseHandler };
      navigation.replace('AddGoodsSuccess', { params, key });
      NewbieTaskManager.shared().report('createSpuEditSave');
    }
  }
}

const SALE_PRICES = PRICE_FIELDS.filter((field) => field !== 'purPrice');

/** Labels say what goods cost customers. */
function isRepriced(store: GoodsEditStore) {
  const { spuCommonDto: common, skuPrices: former = [] } = store.originalData ?? {};
  const isNew = (price: unknown, before: unknown) => Number(price ?? 0) !== Number(before ?? 0);
  const formerOf = new Map(former.map((sku) => [skuKey(sku), sku]));
  return (
    ['tagPrice', ...SALE_PRICES].some((field) =>
      isNew(store.getPropertyFormValue(field), common?.[field]),
    ) ||
    (store.hasSkuPrices &&
      skuPrices(store).some((sku: SkuPrices) =>
        SALE_PRICES.some(
          (field) =>
            field in sku && isNew(sku[field], (formerOf.get(skuKey(sku)) ?? common)?.[field]),
        ),
      ))
  );
}

/** Who corrects the stock needs no reminder of it. */
function refuseUnlessReminder(error: Error) {
  if (error.message !== 'remindAlertError') throw error;
}
