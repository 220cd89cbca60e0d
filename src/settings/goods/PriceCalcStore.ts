import { makeAutoObservable } from 'mobx';
import type { TextKey } from '../../core/texts/i18n';
import { ParameterStore } from '../ParameterStore';
import { getNextSwitchStates } from './getNextSwitchStates';

const CONFIG = 'profit_margin_calculator_config';

interface PriceSwitch {
  key: string;
  paramKey:
    | 'init_price_from_supp_purprice'
    | 'init_price_from_spu_class_price_rule'
    | 'enable_profit_margin_calculator';
  titleKey: TextKey;
}

export const PRICE_SWITCHES: PriceSwitch[] = [
  {
    key: 'enableProviderModel',
    paramKey: 'init_price_from_supp_purprice',
    titleKey: 'priceBySupplier',
  },
  {
    key: 'enableClassModel',
    paramKey: 'init_price_from_spu_class_price_rule',
    titleKey: 'priceByClass',
  },
  {
    key: 'enablePriceCalc',
    paramKey: 'enable_profit_margin_calculator',
    titleKey: 'profitCalculator',
  },
];

interface Mantissa {
  status: boolean;
  /** The last digit of the prices. */
  value: string;
}

function readMantissa(text: string): Mantissa {
  try {
    const { status, value } = JSON.parse(text || '{}') ?? {};
    return { status: Boolean(status), value: String(value ?? '') };
  } catch {
    return { status: false, value: '' };
  }
}

/** How the shop's prices follow from what goods cost. Each change holds at once. */
export class PriceCalcStore {
  private readonly parameters = new ParameterStore([
    ...PRICE_SWITCHES.map(({ paramKey }) => paramKey),
    CONFIG,
  ]);
  /** A last digit that is on and still has to be typed. */
  private isDigitAwaited = false;

  constructor() {
    makeAutoObservable(this);
  }

  get isLoaded() {
    return this.parameters.isLoaded;
  }

  get isSaving() {
    return this.parameters.isSaving;
  }

  load() {
    return this.parameters.load();
  }

  get states() {
    return Object.fromEntries(
      PRICE_SWITCHES.map(({ key, paramKey }) => [key, this.parameters.isOn(paramKey)]),
    );
  }

  get mantissa(): Mantissa {
    const mantissa = readMantissa(this.parameters.value(CONFIG));
    return this.isDigitAwaited ? { ...mantissa, status: true } : mantissa;
  }

  async toggle(key: string, on: boolean) {
    const next = getNextSwitchStates(key, on, this.states);
    await this.parameters.save(
      Object.fromEntries(PRICE_SWITCHES.map((item) => [item.paramKey, next[item.key]])),
    );
  }

  /** Says whether it is saved: without a digit it waits for one. */
  async toggleMantissa(status: boolean): Promise<boolean> {
    const { value } = this.mantissa;
    this.isDigitAwaited = status && value === '';
    if (this.isDigitAwaited) return false;
    await this.parameters.save({ [CONFIG]: { status, value } });
    return true;
  }

  async setDigit(value: string) {
    await this.parameters.save({ [CONFIG]: { status: true, value } });
    this.endWaiting();
  }

  private endWaiting() {
    this.isDigitAwaited = false;
  }
}
