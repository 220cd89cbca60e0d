import { makeAutoObservable, runInAction } from 'mobx';
import { SharedRecord } from '../../core/saving/SharedRecord';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { PriceIntegerMethod } from '../prices/PriceIntegerMethod';
import type { PriceRates } from '../prices/PriceRates';
import { type EntryForm, entryForm, entryText, priceFactors } from './entryForm';
import { GoodPropsType } from './GoodPropsType';
import { GoodsCategoryApi } from './GoodsCategoryApi';
import { loadPropsEntries } from './loadPropsEntries';
import type { PropsEntry } from './PropsEntry';
import { propsOf } from './propsOf';

/** What is typed into the editor of a unit, brand, material or style. */
export class PropertyForm {
  name: string;
  rem: string;
  isInUse: boolean;
  /** The unit of all quantities. */
  isDef: boolean;
  /** Of a brand: the factors by which prices are worked out, and how they are rounded. */
  priceRate: Required<Pick<PriceRates, 'priceIntegerMethod' | 'mantissa'>> & PriceRates;
  private saved: string;
  private readonly record = new SharedRecord<EntryForm & { ver?: number }, unknown>({
    send: (form, hashKey) => GoodsCategoryApi.savePropsDict({ jsonParam: form, hashKey }),
    readAnew: () => this.readAnew(),
    textOf: entryText,
  });

  constructor(
    readonly type: GoodPropsType,
    readonly item?: Partial<PropsEntry>,
  ) {
    const props = propsOf(item ?? {});
    this.name = item?.codeName ?? '';
    this.rem = item?.rem ?? '';
    this.isInUse = !item?.id || item.flag === 1;
    this.isDef = String(props.isDef) === '1';
    this.priceRate = { mantissa: '', priceIntegerMethod: PriceIntegerMethod.Round, ...props };
    makeAutoObservable<PropertyForm, 'record'>(
      this,
      { type: false, item: false, record: false },
      { autoBind: true },
    );
    this.saved = this.content;
    if (item?.id) this.record.opened(this.form);
  }

  /** Quantities need a unit: it stays until another one takes its place. */
  get isDefaultUnit() {
    return this.type === GoodPropsType.unit && String(propsOf(this.item ?? {}).isDef) === '1';
  }

  get isNew() {
    return !this.item?.id;
  }

  get hasChanges() {
    return this.content !== this.saved;
  }

  private get content() {
    const { name, rem, isInUse, isDef, priceRate } = this;
    return JSON.stringify([name, rem, isInUse, isDef, priceRate]);
  }

  private get form() {
    const { type, item, priceRate } = this;
    const form = entryForm({
      typeId: type,
      itemId: item?.id ?? '',
      codeName: this.name.trim(),
      rem: this.rem,
      flags: this.isInUse,
      isDef: type === GoodPropsType.unit && this.isDef,
      priceTypeItems: new Map(
        priceFactors(JSON.stringify(priceRate)).map((factor) => [factor.key, factor]),
      ),
      priceIntegerMethod: priceRate.priceIntegerMethod,
      mantissa: priceRate.mantissa,
    });
    return { ...form, ver: item?.ver };
  }

  private async readAnew() {
    const { type, item } = this;
    const entries = await loadPropsEntries({ typeId: type, flag: true, searchToken: '' });
    const now = entries.find(({ id }) => id === item?.id);
    if (!now) throw new Error(t('changedMeanwhile'));
    return new PropertyForm(type, now).form;
  }

  change(fields: Partial<Pick<PropertyForm, 'name' | 'rem' | 'isInUse' | 'isDef'>>) {
    Object.assign(this, fields);
  }

  changePriceRate(fields: PriceRates) {
    this.priceRate = { ...this.priceRate, ...fields };
  }

  /** A brand goes out of use at once; when that fails, the switch goes back. */
  async switchAtOnce(isInUse: boolean) {
    const before = this.saved;
    const wasChanged = this.hasChanges;
    this.isInUse = isInUse;
    if (!wasChanged) this.saved = this.content;
    await stores.goodPropsStore.switchEntry(this.type, Number(this.item?.id), isInUse, () =>
      runInAction(() => {
        this.isInUse = !isInUse;
        if (!wasChanged) this.saved = before;
      }),
    );
  }

  /** The store shows what goes wrong. */
  async save(onSaved: () => void, confirm?: () => Promise<boolean>) {
    const store = stores.goodPropsStore;
    const { mantissa, priceIntegerMethod } = this.priceRate;
    store.setupType(this.type);
    store.setDef(this.type === GoodPropsType.unit && this.isDef);
    store.setupPriceTypeItems(JSON.stringify(this.priceRate));
    runInAction(() =>
      Object.assign(store, {
        typeId: this.type,
        itemId: this.item?.id ?? '',
        codeName: this.name.trim(),
        rem: this.rem,
        flags: this.isInUse,
        mantissa,
        priceIntegerMethod,
      }),
    );
    await store.saveItemByType(
      () => {
        runInAction(() => {
          this.saved = this.content;
        });
        onSaved();
      },
      confirm,
      (form) => this.record.save({ ...form, ver: this.item?.ver }),
    );
  }
}
