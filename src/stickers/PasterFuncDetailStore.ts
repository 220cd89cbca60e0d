import { makeAutoObservable } from 'mobx';
import { NewestRequest } from '../core/loading/NewestRequest';
import { t } from '../core/texts/i18n';
import { RecordForm } from '../customer/care/RecordForm';
import type { FuncFormItem } from './form/FuncFormItem';
import type { OwnFunction } from './Sticker';
import { StickerSvc } from './StickerSvc';
import { faultOf, sectionsOf } from './stickerFunctions';
import type { StickerOperations } from './stickerOperations';

export interface FunctionItem extends FuncFormItem {
  field: keyof OwnFunction;
  /** The part of the field that the item is about. */
  part?: string;
}

/** Of a record only the parts that were changed: somebody else may be setting up the others. */
function changedParts(now: unknown, known: unknown = {}) {
  if (typeof now !== 'object' || Array.isArray(now)) return now;
  const isChanged = ([part, value]: [string, unknown]) =>
    JSON.stringify(value) !== JSON.stringify((known as Record<string, unknown>)[part]);
  return Object.fromEntries(Object.entries(now ?? {}).filter(isChanged));
}

/** What one function of a sticker shows to customers, while somebody sets it up. */
export class PasterFuncDetailStore {
  isLoaded = false;
  /** What a function begins with that nobody has set up yet. */
  private start: Partial<OwnFunction> = {};
  private readonly form = new RecordForm<OwnFunction>();
  private readonly reads = new NewestRequest();

  constructor(
    readonly code: string,
    readonly type: string,
    private readonly operations: StickerOperations = StickerSvc,
  ) {
    makeAutoObservable<PasterFuncDetailStore, 'operations'>(
      this,
      { code: false, type: false, operations: false },
      { autoBind: true },
    );
  }

  get func(): OwnFunction {
    return { type: this.type, title: '', subTitle: '', ...this.start, ...this.form.record };
  }

  get contentHasChange() {
    return this.form.hasChanges;
  }

  get fault() {
    const fault = faultOf(this.func);
    return fault && t(fault);
  }

  load() {
    return this.reads.apply(this.operations.get(this.code), ({ funcs }) => {
      const func = funcs.find(({ type }) => type === this.type);
      if (!func) throw new Error(t('stickerFunctionGone'));
      this.form.load(func);
      this.isLoaded = true;
      // Who has told about the shop once needn't do it for each function.
      const known = funcs.find(({ shopInfo }) => shopInfo)?.shopInfo;
      const isMissing = sectionsOf(this.type).includes('shopInfo') && !func.shopInfo;
      this.start = isMissing && known ? { shopInfo: known } : {};
    });
  }

  change(fields: Partial<OwnFunction>) {
    this.form.change(fields);
  }

  updateValue({ field, part }: Pick<FunctionItem, 'field' | 'part'>, value: unknown) {
    const whole = part ? { ...(this.func[field] as object), [part]: value } : value;
    this.change({ [field]: whole });
  }

  async save() {
    const { known, changes } = this.form;
    const fields = Object.entries({ ...this.start, ...changes }).map(([field, value]) => [
      field,
      changedParts(value, known[field as keyof OwnFunction]),
    ]);
    await this.operations.saveFunc(this.code, { type: this.type, ...Object.fromEntries(fields) });
    this.form.finish();
  }
}
