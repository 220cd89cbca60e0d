import { makeAutoObservable } from 'mobx';
import { EventBus } from '../../../core/events/EventBus';
import { EventTypes } from '../../../core/events/EventTypes';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { SaveKey } from '../../../core/saving/SaveKey';
import type { ChosenSpec } from '../../specs/ColorSizeStore';
import type { SkuStock } from '../GoodsDetail';
import type { GoodsEditType } from '../GoodsEditStore';
import { correctStock } from './correctStock';
import { SkuNumbers } from './SkuNumbers';

export interface GoodsInventoryParams {
  tenantSpuId?: number | string;
  type?: GoodsEditType;
  /** What another shop has of it can only be looked at. */
  isElsewhere?: boolean;
  colors?: ChosenSpec[];
  sizes?: ChosenSpec[];
  inventoryList?: SkuStock[];
  /** The code values with which the goods were loaded, joined by ",". */
  defaultColors?: string;
  defaultSizes?: string;
  /** The goods have to be saved before their stock in any case. */
  forceSaveGoods?: boolean;
  /** Saves the goods and stays; gives nothing if they weren't saved. */
  saveGoods?: (stay: boolean, option: boolean) => Promise<{ val: number | string } | undefined>;
  /** Offers one number for all colours and sizes. */
  isEdit?: boolean;
}

const isNewTo = (ids: string | undefined) => {
  const known = String(ids ?? '').split(',');
  return ({ codeValue }: ChosenSpec) => !known.includes(String(codeValue));
};

/** The stock of one style by colour and size. */
export class GoodsInventoryManagerStore {
  readonly numbers: SkuNumbers;
  isSaved = false;
  private readonly saveKey = new SaveKey(() => `stock of ${this.params.tenantSpuId}`);

  constructor(private readonly params: GoodsInventoryParams) {
    const { colors = [], sizes = [], inventoryList, type = 'add' } = params;
    this.numbers = new SkuNumbers(colors, sizes, inventoryList, type !== 'add');
    makeAutoObservable<GoodsInventoryManagerStore, 'params' | 'saveKey'>(this, {
      numbers: false,
      params: false,
      saveKey: false,
    });
  }

  /** The editor saves it later, with its stock. */
  get isNewGoods() {
    const { type = 'add', forceSaveGoods } = this.params;
    return type === 'add' && !forceSaveGoods;
  }

  get canEdit() {
    const { type = 'add' } = this.params;
    const { hasPermission, Features } = PermissionSvc;
    return type === 'add' || (type === 'edit' && hasPermission(Features.goods.modifyInv));
  }

  /** Who only looks at it so far may go on to correct it. */
  get mayCorrect() {
    const { type, isElsewhere } = this.params;
    const { hasPermission, Features } = PermissionSvc;
    return type === 'check' && !isElsewhere && hasPermission(Features.goods.modifyInv);
  }

  get hasChanges() {
    return !this.isSaved && this.numbers.changedRows.length > 0;
  }

  /** The server doesn't know these colours and sizes yet. */
  get needsGoodsSaved() {
    const { defaultColors, defaultSizes, forceSaveGoods } = this.params;
    const { colors, sizes } = this.numbers;
    return (
      !this.isNewGoods &&
      (forceSaveGoods || colors.some(isNewTo(defaultColors)) || sizes.some(isNewTo(defaultSizes)))
    );
  }

  /** False if the goods had to be saved first and weren't. */
  async save(): Promise<boolean> {
    const { tenantSpuId = '', type = 'add', inventoryList = [], saveGoods } = this.params;
    const { rows, changedRows } = this.numbers;
    if (type === 'add') {
      const toEditor = (data: SkuStock[]) =>
        EventBus.emit(EventTypes.REFRESH_GOODS_INV, { spuId: tenantSpuId, data });
      // The stock of a new style is saved with it: on its own it could fail, or come too late.
      toEditor(rows);
      const isDue = !this.isNewGoods && changedRows.length > 0;
      if (isDue && !(await saveGoods?.(true, false))) {
        toEditor(inventoryList);
        return false;
      }
    } else if (changedRows.length) {
      const saved = this.needsGoodsSaved ? await saveGoods?.(true, false) : { val: tenantSpuId };
      if (!saved) return false;
      // Only what was changed: the others may have been sold meanwhile.
      await correctStock(this.saveKey, saved.val, changedRows);
    }
    this.setSaved();
    return true;
  }

  private setSaved() {
    this.isSaved = true;
  }
}
