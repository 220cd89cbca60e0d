import { action, makeObservable, observable, runInAction } from 'mobx';
import { AppAlert } from '../../../components/popup/AppAlert';
import { showError } from '../../../components/popup/showError';
import { Toast } from '../../../components/popup/Toast';
import { withLoading } from '../../../components/popup/withLoading';
import { SystemParamKeys } from '../../../core/parameters/SystemParamKeys';
import { saveParameter } from '../../../core/parameters/saveParameter';
import { fieldTexts, SharedRecord } from '../../../core/saving/SharedRecord';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { GoodsCategoryApi } from '../../props/GoodsCategoryApi';
import { GoodsPropsAdjustApi } from '../../props/GoodsPropsAdjustApi';
import type { PriceType } from '../PriceTypeStore';
import { readProps } from './PriceRule';
import { ruleInForce } from './storedRule';

/** A price type being edited. Its three marks are changed at once, all else when it is saved. */
export abstract class PriceTypeState {
  name: string;
  isEnabled: boolean;
  isDefault: boolean;
  isSpecialPrice: boolean;
  /** The prices follow from others by a rule. */
  autoCountSalesPrice = false;
  isTouched = false;
  private isBusy = false;
  private knownRule?: string;
  private readonly shared = new SharedRecord<PriceType, unknown>({
    send: (form, hashKey) => GoodsPropsAdjustApi.savePriceDict({ jsonParam: form, hashKey }),
    readAnew: () => this.readAnew(),
    textOf: fieldTexts(
      { codeName: 'name' },
      {
        autoCountSalesPrice: 'autoCountPrice',
        discount: 'ratioInPercent',
        fixedNum: 'amountAdded',
        srcPriceType: 'priceRule',
        mantissa: 'priceRule',
        shopRules: 'priceRule',
      },
    ),
  });

  protected readonly record: PriceType;

  get codeValue() {
    return this.record.codeValue;
  }

  constructor({ isDefault: _mark, ...record }: PriceType) {
    this.record = record;
    const { priceTypeStore, commonStore } = stores;
    const code = String(record.codeValue);
    const special = commonStore.systemParam[SystemParamKeys.SALE_SPECIAL_STD_PRICE];
    this.name = record.codeName;
    this.isEnabled = record.flag === 1;
    this.isDefault = priceTypeStore.isDefaultPriceType(code);
    this.isSpecialPrice = String(special ?? '') === code;
    makeObservable(this, {
      name: observable,
      isEnabled: observable,
      isDefault: observable,
      isSpecialPrice: observable,
      autoCountSalesPrice: observable,
      isTouched: observable,
      setName: action,
    });
  }

  /** The record with all that the page says. */
  protected abstract form(): PriceType;

  /** From here on changes are the user's. */
  protected opened() {
    this.knownRule = this.rule;
    this.shared.opened(this.toSave);
  }

  private get rule() {
    const { isShow: _state, ...rule } = readProps(this.form());
    return JSON.stringify(rule);
  }

  /** Who changes something else leaves the rules as they are stored: older records have several, for single shops. */
  private get toSave(): PriceType {
    const form = this.form();
    if (this.rule !== this.knownRule) return form;
    const props = { ...readProps(this.record), isShow: Number(this.isEnabled) };
    return { ...form, props: JSON.stringify(props) };
  }

  /** Prices will follow from another rule than those that goods have. */
  get hasNewRule() {
    if (!this.isTouched || this.rule === this.knownRule) return false;
    const { discount, fixedNum } = ruleInForce(readProps(this.form())) ?? {};
    return Boolean(Number(discount) || Number(fixedNum));
  }

  private async readAnew() {
    const { priceTypeStore } = stores;
    await priceTypeStore.getPriceItems();
    const now = priceTypeStore.priceList.find(({ id }) => id === this.record.id);
    if (!now) throw new Error(t('changedMeanwhile'));
    return new (this.constructor as new (record: PriceType) => this)(now).toSave;
  }

  /** Why it can't be saved as it stands. */
  protected abstract get refusal(): string | undefined;

  setName(name: string) {
    this.name = name;
    this.isTouched = true;
  }

  /** One change at a time; a refused one leaves the mark where it was. */
  private async change(
    mark: 'isEnabled' | 'isDefault' | 'isSpecialPrice',
    save: () => Promise<unknown>,
  ) {
    if (this.isBusy) return false;
    this.isBusy = true;
    const before = this[mark];
    this.mark(mark, !before);
    try {
      await withLoading(save);
      return true;
    } catch (error) {
      this.mark(mark, before);
      showError(error);
      return false;
    } finally {
      this.isBusy = false;
    }
  }

  private mark(mark: 'isEnabled' | 'isDefault' | 'isSpecialPrice', isOn: boolean) {
    runInAction(() => {
      this[mark] = isOn;
    });
  }

  async makeDefault() {
    if (this.isDefault) return;
    if (!this.isEnabled) {
      Toast.show(t('stopPriceCantSetDefault'));
      return;
    }
    const save = () => saveParameter('default_stdprice', this.record.codeValue);
    if (!(await this.change('isDefault', save))) return;
    await stores.priceTypeStore.getPriceItems();
    Toast.success(t('setSuccess'));
  }

  async makeSpecialPrice() {
    if (this.isSpecialPrice) {
      AppAlert.alert(t('hint'), t('cantCancelMustEnableSpecialPrice'));
      return;
    }
    const code = SystemParamKeys.SALE_SPECIAL_STD_PRICE;
    await this.change('isSpecialPrice', () => saveParameter(code, this.record.codeValue));
  }

  async setEnabled(isEnabled: boolean) {
    if (!isEnabled && this.isDefault) {
      Toast.show(t('defaultPriceCantStop'));
      return;
    }
    const { id } = this.record;
    const save = () =>
      isEnabled
        ? GoodsCategoryApi.enableProperty({ id })
        : GoodsCategoryApi.disableProperty({ id });
    if (!(await this.change('isEnabled', save))) return;
    Toast.success(t('saveSuccess'));
    await stores.priceTypeStore.getPriceItems();
  }

  /** Whether it was saved; a refusal has been shown by then. */
  async save() {
    const { refusal } = this;
    const message = this.name.trim() ? refusal : t('addCheckTips');
    if (message) {
      Toast.show(message);
      return false;
    }
    await withLoading(() => this.shared.save(this.toSave));
    runInAction(() => {
      this.isTouched = false;
    });
    await stores.priceTypeStore.getPriceItems();
    Toast.success(t('saveSuccess'));
    return true;
  }
}
