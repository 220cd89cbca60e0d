import { makeAutoObservable, observableRef } from 'mobx';
import { discountFrom } from '../../core/numbers/discount';
import { Features } from '../../core/rights/Features';
import { Generals } from '../../core/rights/Generals';
import { stores } from '../../core/stores';
import { percentText } from '../../core/texts/figureText';
import { type TextKey, t } from '../../core/texts/i18n';
import { asked } from '../../core/texts/punctuation';
import { writtenPercent } from '../../core/texts/writtenDiscount';
import { areSaleDays } from '../saleDays';
import type { SpuRange } from './GoodsBatchOptionsStore';

export interface BatchProperty {
  key: string;
  title: TextKey;
  /** The goods field that the shop has to show for it. */
  checkKey?: string;
  /** Its value is one of a list; any other is entered. */
  isChosen?: boolean;
  isOffered?: () => boolean;
}

const WARNING = 'invWarn';

/** What can be given to many goods at once. */
const PROPERTIES: BatchProperty[] = [
  { key: 'special', title: 'specialPrice' },
  {
    key: 'discount',
    title: 'discount',
    isOffered: () => stores.commonStore.discountsByGoods,
  },
  {
    key: 'suppId',
    title: 'provider',
    checkKey: 'orgSuppId',
    isChosen: true,
    isOffered: () =>
      stores.commonStore.hasGeneralPermission(Generals.provider) &&
      stores.commonStore.hasPermission(Features.provider.update),
  },
  { key: 'season', title: 'season', isChosen: true },
  { key: 'saleCycle', title: 'saleDays' },
  {
    key: WARNING,
    title: 'invWarning',
    isOffered: () => ['1', '2'].includes(stores.commonStore.rofaInvWarningMode),
  },
  { key: 'inmaterial', title: 'outerFabric', isChosen: true },
  { key: 'ingredients', title: 'fabricContent', isChosen: true },
  { key: 'execStdId', title: 'execStandard', isChosen: true },
  { key: 'safetyCatId', title: 'safetyCategory', isChosen: true },
  { key: 'gradeId', title: 'grade', isChosen: true },
  { key: 'inspecterId', title: 'inspector', isChosen: true },
  { key: 'originId', title: 'placeOfOrigin', isChosen: true },
];

/** The properties that the shop's goods have, as its editor shows them. */
export function getPropertyList() {
  const { goodUIConfig } = stores.commonStore;
  const shown = String(goodUIConfig.selfView?.tds ?? '')
    .split(',')
    .filter(Boolean);
  const isShown = ({ key, checkKey = key }: BatchProperty) =>
    !shown.length || key === WARNING || shown.includes(checkKey);
  return PROPERTIES.filter((property) => isShown(property) && (property.isOffered?.() ?? true));
}

interface Chosen {
  name: string;
  codeValue: number | string;
}

const SMALLEST = 0.01;
const LARGEST = 999_999.99;

/** One property that many goods get, and the value that was entered for it. */
export class BatchPropertyStore {
  currentProperty?: BatchProperty = undefined;
  chosen?: Chosen = undefined;
  /** What was entered; of a special price "1" or "0". */
  entered = '';
  invWarnMin = '';
  invWarnMax = '';
  invWarnClearMin = false;
  invWarnClearMax = false;

  constructor(readonly spuRange: SpuRange) {
    makeAutoObservable(this, {
      spuRange: false,
      currentProperty: observableRef,
      chosen: observableRef,
    });
  }

  choose(property?: BatchProperty) {
    this.currentProperty = property;
    this.chosen = undefined;
    this.entered = property?.key === 'special' ? '1' : '';
    this.invWarnMin = '';
    this.invWarnMax = '';
    this.invWarnClearMin = false;
    this.invWarnClearMax = false;
  }

  setChosen(value?: Chosen) {
    this.chosen = value;
  }

  enter(text: string) {
    this.entered = text;
  }

  setBound(bound: 'invWarnMin' | 'invWarnMax', text: string) {
    this[bound] = text;
  }

  setClear(bound: 'invWarnClearMin' | 'invWarnClearMax', isCleared: boolean) {
    this[bound] = isCleared;
    if (isCleared) this[bound === 'invWarnClearMin' ? 'invWarnMin' : 'invWarnMax'] = '';
  }

  get isWarning() {
    return this.currentProperty?.key === WARNING;
  }

  get isDirty() {
    const { entered, chosen, invWarnMin, invWarnMax } = this;
    return Boolean(chosen || invWarnMin || invWarnMax || (entered && entered !== '1'));
  }

  /** What is wrong with a bound; nothing for a good one. */
  checkBound(bound: 'invWarnMin' | 'invWarnMax', text: string) {
    if (!text) return undefined;
    const number = Number(text);
    if (!(number >= SMALLEST && number <= LARGEST)) {
      return t('pleaseInputCustomNumber', { minNumber: SMALLEST, maxNumber: LARGEST });
    }
    const isMin = bound === 'invWarnMin';
    const other = isMin ? this.invWarnMax : this.invWarnMin;
    const isOtherCleared = isMin ? this.invWarnClearMax : this.invWarnClearMin;
    if (!other || isOtherCleared) return undefined;
    if (isMin) return number < Number(other) ? undefined : t('setInvWarnMinError');
    return number > Number(other) ? undefined : t('setInvWarnMaxError');
  }

  private get bounds() {
    const { invWarnMin, invWarnMax, invWarnClearMin, invWarnClearMax } = this;
    return [invWarnClearMin ? '0' : invWarnMin, invWarnClearMax ? '0' : invWarnMax];
  }

  /** Why the change can't be sent yet. */
  get lack() {
    const { currentProperty, entered, bounds } = this;
    const key = currentProperty?.key;
    if (this.isWarning) return bounds.some(Boolean) ? undefined : t('pleaseInputOrClearInvWarn');
    if (key === 'discount') return Number(entered) > 0 ? undefined : t('pleaseInputNumber');
    if (key !== 'saleCycle') return undefined;
    if (!entered) return t('pleaseInputNumber');
    return areSaleDays(Number(entered)) ? undefined : t('inputSaleDays');
  }

  /** What the user is asked before all these goods change. */
  confirmMsg() {
    const { currentProperty, chosen, entered, invWarnMin, invWarnMax } = this;
    if (!currentProperty) return '';
    if (this.isWarning) {
      const lines = [
        this.invWarnClearMin
          ? t('isBatchClearInvWarnMinGoods')
          : invWarnMin && t('isBatchInvWarnMinGoods', { invWarnMin }),
        this.invWarnClearMax
          ? t('isBatchClearInvWarnMaxGoods')
          : invWarnMax && t('isBatchInvWarnMaxGoods', { invWarnMax }),
      ];
      return lines.flatMap((line) => (line ? asked(line) : [])).join('\n');
    }
    const name = t(currentProperty.title);
    if (currentProperty.key === 'special') {
      return t(entered === '1' ? 'isBatchSetSpecial' : 'isBatchCancelSpecial');
    }
    if (currentProperty.isChosen && !chosen) return t('isBatchClearProp', { name });
    const value =
      currentProperty.key === 'discount' ? percentText(writtenPercent(entered)) : entered;
    return t('isBatchSetProp', { name, value: chosen?.name ?? value });
  }

  private get request() {
    const { currentProperty, chosen, entered, bounds } = this;
    const key = currentProperty?.key ?? '';
    if (this.isWarning) {
      const isBySku = stores.commonStore.rofaInvWarningMode === '2';
      return { propName: isBySku ? 'skuInvWarning' : 'spuInvWarning', val: bounds.join() };
    }
    if (currentProperty?.isChosen) return { propName: key, val: chosen?.codeValue ?? 0 };
    return { propName: key, val: key === 'discount' ? discountFrom('percent', entered) : entered };
  }

  get propName() {
    return this.request.propName;
  }

  get form() {
    return { spuRange: this.spuRange, ...this.request };
  }
}
