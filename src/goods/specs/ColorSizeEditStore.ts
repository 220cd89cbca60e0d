import { makeAutoObservable } from 'mobx';
import { captureSession } from '../../core/loading/captureSession';
import { mergeChanges } from '../../core/saving/mergeChanges';
import { SaveKey } from '../../core/saving/SaveKey';
import type { TextKey } from '../../core/texts/i18n';
import { plainName } from '../../core/texts/plainName';
import type { DictItem } from '../../db/tables/DictItem';
import { isRefusal } from '../../net/isRefusal';
import { GoodsCategoryApi } from '../props/GoodsCategoryApi';
import type { ColorSizeStore, SpecEntry } from './ColorSizeStore';
import { entryTypeOf, type SpecKind } from './specKinds';

interface FormData {
  codeName: string;
  bizCode: string;
  orderCode: string;
  parentCode: number;
  originalItem?: SpecEntry;
  isSameSession: () => boolean;
}

type SpecForm = Pick<DictItem, 'typeId' | 'codeName' | 'bizCode' | 'parentCode' | 'showOrder'>;

function specForm(typeId: number, entry: Partial<DictItem> = {}): SpecForm {
  const { codeName = '', bizCode = '', parentCode = 0, showOrder = 0 } = entry;
  return { typeId, codeName, bizCode, parentCode, showOrder };
}

/** What was typed when the form was closed by a tap beside it, for each kind. */
const lastFormData = new Map<SpecKind, FormData>();

/** The form of one colour or size. */
export class ColorSizeEditStore {
  name = '';
  bizCode = '';
  orderCode = '';
  /** What is wrong with them. */
  nameError?: TextKey = undefined;
  bizCodeError?: TextKey = undefined;
  private readonly saveKey = new SaveKey();

  constructor(
    readonly list: ColorSizeStore,
    /** The code value of the group. */
    public parentId: number,
    /** The entry that is changed; without one a new one is added. */
    readonly originalItem?: SpecEntry,
  ) {
    // Whoever found nothing by its name adds it.
    this.name = originalItem?.codeName ?? list.searchText.trim();
    this.bizCode = originalItem?.bizCode ?? '';
    this.orderCode = originalItem ? String(originalItem.showOrder) : '';
    makeAutoObservable<ColorSizeEditStore, 'saveKey'>(
      this,
      { list: false, originalItem: false, saveKey: false },
      { autoBind: true },
    );
    this.restore();
  }

  get isNew() {
    return !this.originalItem;
  }

  get canSave() {
    return Boolean(this.name.trim()) && !this.nameError && !this.bizCodeError;
  }

  checkName(name: string) {
    this.name = name;
    const group = this.list.listOriginal.find(({ codeValue }) => codeValue === this.parentId);
    const isTaken = group?.color.some(
      ({ key, codeName }) =>
        plainName(codeName) === plainName(name) && key !== this.originalItem?.key,
    );
    this.nameError = isTaken ? 'specNameTaken' : undefined;
  }

  checkBizCode(bizCode: string) {
    this.bizCode = bizCode;
    this.bizCodeError = /^[\w-]*$/.test(bizCode) ? undefined : 'specCodeRule';
  }

  setOrderCode(text: string) {
    this.orderCode = text;
  }

  /** A name may stand once in each group. */
  setParentId(parentId: number) {
    this.parentId = parentId;
    this.checkName(this.name);
  }

  /** Rejects with the error to show; the form stays as it is. */
  async save() {
    const { name, bizCode, orderCode, parentId, originalItem, list } = this;
    const siblings = list.listOriginal.find(({ codeValue }) => codeValue === parentId)?.color ?? [];
    const typeId = entryTypeOf(list.kind);
    const form: SpecForm = {
      typeId,
      codeName: name.trim(),
      bizCode,
      parentCode: parentId,
      showOrder: orderCode ? Number(orderCode) : await this.makeRoom(siblings),
    };
    const id = originalItem?.key;
    await list.save(id ? { id, ...(await this.overOthers(form, id)) } : form, this.saveKey);
    if (!id && !list.isEdit) list.chooseNamed(form);
  }

  /** A half size stands between its neighbours: the place before the next greater number, else the last. */
  private async makeRoom(siblings: readonly SpecEntry[]) {
    const number = Number.parseFloat(this.name);
    const next = siblings.findIndex(({ codeName }) => Number.parseFloat(codeName) > number);
    if (next < 0) return Math.max(0, ...siblings.map(({ showOrder }) => showOrder)) + 1;
    await this.list.saveOrder(siblings, next);
    return next + 1;
  }

  /** The device may have an older entry than the server: what others changed of it stays. */
  private async overOthers(form: SpecForm, id: number) {
    const { typeId } = form;
    const asked = { pageSize: 0, jsonParam: { typeId, id } };
    const reply = await GoodsCategoryApi.getPropsListByType(asked).catch((error) => {
      if (!isRefusal(error)) throw error;
    });
    const now = reply?.data.rows?.find((entry) => entry.id === id);
    if (!now) return form;
    const [before, current] = [this.originalItem, now].map((entry) => specForm(typeId, entry));
    return { ...mergeChanges(before, form, current).form, ver: now.ver };
  }

  /** For who closed the form by mistake. */
  keep() {
    const { name: codeName, bizCode, orderCode, parentId: parentCode, originalItem } = this;
    const isSameSession = captureSession();
    const form = { codeName, bizCode, orderCode, parentCode, originalItem, isSameSession };
    lastFormData.set(this.list.kind, form);
  }

  private restore() {
    const { kind } = this.list;
    const form = lastFormData.get(kind);
    lastFormData.delete(kind);
    const isSame = this.originalItem
      ? form?.originalItem?.key === this.originalItem.key
      : form?.parentCode === this.parentId && !form.originalItem;
    if (!form?.isSameSession() || !isSame) return;
    this.orderCode = form.orderCode;
    this.parentId = form.parentCode;
    this.checkBizCode(form.bizCode);
    this.checkName(form.codeName);
  }
}
