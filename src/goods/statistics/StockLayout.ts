import { makeAutoObservable } from 'mobx';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';

const { rememberGoodsStatInvPresentationMode, goodsStatInvPresentationMode } = LocalEventKeys;

/** As the device keeps it. */
const SIZE_HEAD = 'sizeHead';
const COLOR_SIZE = 'colorSize';

const isRemembered = () =>
  LocalSettings.getLocalSettingByKeyAsync(rememberGoodsStatInvPresentationMode) === '1';

/** Whether the sizes of the stock stand in the head of its list, or each in a row of its own. */
export class StockLayout {
  sizesInHead = false;

  constructor() {
    const kept = LocalSettings.getLocalSettingByKeyAsync(goodsStatInvPresentationMode);
    this.sizesInHead = isRemembered() && kept === SIZE_HEAD;
    makeAutoObservable(this);
  }

  toggle() {
    this.sizesInHead = !this.sizesInHead;
    if (!isRemembered()) return;
    const mode = this.sizesInHead ? SIZE_HEAD : COLOR_SIZE;
    LocalSettings.setLocalSettingByKey(goodsStatInvPresentationMode, mode).catch(() => undefined);
  }
}
