import { makeAutoObservable } from 'mobx';
import { RoundMode } from '../../bill/RoundMode';
import { AppStorage } from '../../core/AppStorage';
import { stores } from '../../core/stores';
import { ParameterStore } from '../ParameterStore';

export const RoundType = { Price: 'price', Details: 'details', All: 'all' } as const;
export type RoundType = (typeof RoundType)[keyof typeof RoundType];

const CODES = {
  [RoundType.Price]: 'sales_price_roundoff_mode',
  [RoundType.Details]: 'sales_detail_roundoff_mode',
  [RoundType.All]: 'sales_roundoff_mode',
} as const;

const storageKey = () => `RoundType-${stores.commonStore.shopId}`;

const TYPES = Object.keys(CODES) as RoundType[];

/** What of a sale is rounded, and how. Only one of its amounts is. */
export class BillRoundItStore {
  static readonly RoundType = RoundType;
  static readonly RoundMode = RoundMode;

  /** Where nothing is rounded no parameter tells it, so the device remembers. */
  private chosenType: RoundType = RoundType.All;
  private readonly parameters = new ParameterStore(Object.values(CODES));

  constructor() {
    makeAutoObservable(this);
  }

  get isLoaded() {
    return this.parameters.isLoaded;
  }

  get isSaving() {
    return this.parameters.isSaving;
  }

  async load() {
    const [type] = await Promise.all([
      AppStorage.load<RoundType>({ key: storageKey() }).catch(() => undefined),
      this.parameters.load(),
    ]);
    if (type) this.noteType(type);
  }

  private noteType(type: RoundType) {
    this.chosenType = type;
  }

  modeOf(type: RoundType) {
    return Number(this.parameters.value(CODES[type])) as RoundMode;
  }

  get roundType(): RoundType {
    return TYPES.find((type) => this.modeOf(type) !== RoundMode.None) ?? this.chosenType;
  }

  get mode() {
    return this.modeOf(this.roundType);
  }

  chooseType(type: RoundType) {
    return this.parameters.save(
      Object.fromEntries(
        TYPES.map((other) => [CODES[other], other === type ? RoundMode.Round : RoundMode.None]),
      ),
    );
  }

  async chooseMode(mode: RoundMode) {
    const { roundType } = this;
    this.noteType(roundType);
    await this.parameters.save({ [CODES[roundType]]: mode });
    await AppStorage.save({ key: storageKey(), data: roundType }).catch(() => undefined);
  }
}
