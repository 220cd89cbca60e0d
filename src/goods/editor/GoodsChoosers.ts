import { runInAction } from 'mobx';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { DefaultScanAdaptor } from '../../components/scan/ScanAdaptor';
import { ScanSvc } from '../../components/scan/ScanSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { CustomerItem } from '../../customer/CustomerItem';
import { navigationRef } from '../../navigation/navigationRef';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { interactions } from '../../platform/interactions';
import type { PropsEntry } from '../props/PropsEntry';
import type { ChosenSpec } from '../specs/ColorSizeStore';
import { type GoodsDetail, PRICE_FIELDS, type SkuBarcode, type SkuInvWarning } from './GoodsDetail';
import type { GoodsEditStore } from './GoodsEditStore';
import type { GoodsSaveFlow } from './GoodsSaveFlow';
import { onAddVideo } from './images/onAddVideo';
import { StorageType } from './ScanStorageTypes';
import { skuKey } from './skuKey';
import { changeSpecs } from './stock/changeSpecs';
import type { InvAllocation } from './stock/GoodsScanInvAllocationStore';
import { stockedSpecs } from './stock/stockedSpecs';

const specNames = () => {
  const { spec1, spec2 } = stores.commonStore;
  return { specName1: spec1.name, specName2: spec2.name };
};

/** What a tap on a row of the goods editor opens, and how its answer comes back into the style. */
export class GoodsChoosers {
  constructor(
    private readonly store: GoodsEditStore,
    private readonly navigation: ScreenProps['navigation'],
    private readonly flow: GoodsSaveFlow,
  ) {}

  /** Nothing for rows that open no page. */
  onFormItemClick(key: string, title: string): (() => void) | undefined {
    const handlers: Record<string, () => void> = {
      colorId: () => this.chooseSpecs('color'),
      sizeId: () => this.chooseSpecs('size'),
      colorIds: () => this.chooseSpecs('color'),
      orgSuppId: () => this.onChooseProvider(),
      classId: () => this.onChooseClass(),
      bacodeGroup: () => this.onEditBarCodeGroup(),
      storageGroup: () => this.onEditStorageGroup(),
      invAllocation: () => this.onAllocationInv(),
      'invWarnMin|invWarnMax': () => this.setInvWarning(),
      prices: () => this.editPriceHandler(),
      video: () => onAddVideo(this.store.pictures).catch(showError),
    };
    return handlers[key] ?? (() => this.onEditProperty(key, title));
  }

  private chooseSpecs(kind: 'color' | 'size') {
    const { store, navigation } = this;
    const field = kind === 'color' ? 'colors' : 'sizes';
    const take = (chosen?: ChosenSpec[]) => changeSpecs(store, field, chosen);
    if (store.type === 'edit' && store.isChain) {
      navigation.navigate('ColorSizePickScreen', {
        mode: kind,
        data: store[field],
        goodsId: store.goodsId,
        saveCallBack: take,
      });
      return;
    }
    const chosen = store[field].map((spec) => ({ ...spec }));
    navigation.navigate(kind === 'color' ? 'ColorScreen' : 'SizeScreen', {
      mode: 'choice',
      ...(kind === 'color' ? { hasSelectColors: chosen } : { hasSelectSizes: chosen }),
      singleSelection: !store.isClothesIndustry,
      selectCallBack: take,
    });
  }

  private onChooseProvider() {
    this.navigation.navigate('CustomerSelection', {
      type: 'provider',
      itemSelectedHandler: (supplier?: CustomerItem) =>
        runInAction(() => {
          const { properties } = this.store;
          if (!supplier) properties.delete('orgSuppId');
          else {
            const { id, name, calcPriceConfig } = supplier;
            properties.set('orgSuppId', { name, codeValue: id, calcPriceConfig });
          }
        }),
    });
  }

  private onChooseClass() {
    this.navigation.navigate('CategoryScreen', {
      mode: 2,
      itemSelectedHandler: ({ code, value }: { code: string; value: string }) =>
        this.store.changeProperty('classId', Number(code) || undefined, value),
    });
  }

  private onEditProperty(key: string, title: string) {
    this.navigation.navigate('GoodsPropertyChooseScreen', {
      key,
      title,
      itemSelectedHandler: (entry: PropsEntry | null) =>
        runInAction(() => {
          const { properties } = this.store;
          if (!entry) properties.delete(key);
          else {
            const { codeName: name, codeValue, props } = entry;
            properties.set(key, { name, codeValue, ...(key === 'brandId' && { props }) });
          }
        }),
    });
  }

  private onEditBarCodeGroup() {
    const { store } = this;
    const isEdit = store.type !== 'check';
    if (isEdit && store.checkSpec()) {
      Toast.show(t('firstSelSpcName', specNames()));
      return;
    }
    this.navigation.navigate('QrCodeScreen', {
      colors: store.colors,
      sizes: store.sizes,
      isEdit,
      barcodes: [...store.stock.labels.values()],
      onQrCodeCallBack: (list: SkuBarcode[]) =>
        store.barCodes.replace(list.map((row) => [skuKey(row), row])),
    });
  }

  private onEditStorageGroup() {
    const { store } = this;
    const { type, goodsId, originalData, isChain, handBack } = store;
    const isCheck = type === 'check';
    if (!isCheck && store.checkSpec()) {
      Toast.show(t('firstSelSpcName', specNames()));
      return;
    }
    const { colorIds, sizeIds } = originalData?.spuCommonDto ?? {};
    const screen = isCheck && isChain ? 'GoodsInventoryTabsScreen' : 'GoodsInventoryManagerScreen';
    this.navigation.navigate(screen, {
      forceSaveGoods: handBack.isScanLabel,
      tenantSpuId: goodsId,
      type,
      isElsewhere: Boolean(store.shopId),
      ...stockedSpecs(store),
      inventoryList: store.stock.rows,
      defaultColors: colorIds,
      defaultSizes: sizeIds,
      saveGoods: this.flow.onSaveGoods,
    });
  }

  private onAllocationInv() {
    const { store } = this;
    const { handBack } = store;
    this.navigation.navigate('GoodsScanInvAllocationScreen', {
      ...stockedSpecs(store),
      type: handBack.isWrStockInDetail ? StorageType.UPSTREAM : handBack.params.storageType,
      invAllocation: handBack.allocation,
      onAllocationCompleted: (list: InvAllocation[]) => handBack.allocate(list),
      totalInvNum: handBack.totalInvNum,
    });
  }

  private setInvWarning() {
    const { store } = this;
    const { rofaInvWarningMode } = stores.commonStore;
    if (store.type !== 'check' && rofaInvWarningMode === '2' && store.checkSpec()) {
      Toast.show(t('firstSelSpcNameThenSetInvWarn', specNames()));
      return;
    }
    this.navigation.navigate('GoodsInvWarnManagerScreen', {
      ...stockedSpecs(store),
      type: store.type,
      rofaInvWarningMode,
      skuInvWarnings: store.skuInvWarnings,
      confirm: (list: SkuInvWarning[]) =>
        runInAction(() => {
          store.skuInvWarnings = list;
        }),
    });
  }

  editPriceHandler = () => {
    const { store } = this;
    this.navigation.navigate('MutillPriceEditScreen', {
      // Prices that the chain keeps in step can only be looked at.
      editable:
        store.type !== 'check' && !(store.type === 'edit' && store.isChain && store.autoSyncPrice),
      goodsEditType: store.type,
      ...stockedSpecs(store),
      orgSuppId: store.getPropertyFormValue('orgSuppId'),
      prices: new Map(store.stashPrices),
      single: Object.fromEntries(
        PRICE_FIELDS.map((field) => [field, Number(store.getPropertyFormValue(field))]),
      ),
      pricesFrom: store.prices.pricesFrom,
      onPriceChange: (prices: Map<string, number>) => store.stashPrices.replace(prices),
    });
  };

  /** Scans the national barcode of goods that the shared catalogue may know. */
  onImportFromCloud = () => {
    const adaptor = new DefaultScanAdaptor('barcode');
    adaptor.setResultCb((code) => {
      navigationRef.pop();
      interactions.after(() =>
        this.navigation.navigate('GoodsEditCloudImportScreen', {
          code,
          onImport: (goods: GoodsDetail) => this.store.addWithGbCode(goods),
          onReScan: this.onImportFromCloud,
        }),
      );
      return false;
    });
    return ScanSvc.shared().scan(adaptor);
  };
}
