import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { captureSession } from '../../core/loading/captureSession';
import { loadInBackground } from '../../core/loading/loadAgain';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { fieldTexts, SharedRecord } from '../../core/saving/SharedRecord';
import { t } from '../../core/texts/i18n';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import type { ServerResponse } from '../../net/NetClient';
import type { PriceRates } from '../prices/PriceRates';
import { GoodsCategoryApi } from '../props/GoodsCategoryApi';
import { type ClassOption, type ClassTreeNode, getTreeList } from './ClassTreeNode';
import { moveClass, showOrders } from './classOrder';
import type { SortMove } from './MoveButtons';
import { readLocalClassTree } from './readLocalClassTree';

declare module '../../core/stores' {
  interface Stores {
    categoryStore: CategoryStore;
  }
}

/** A class as its editor loads it. */
export interface ClassDetail {
  id: number;
  name: string;
  rem?: string;
  flag: number;
  ver?: number;
  parentId: number;
  /** Some servers tell it as JSON text. */
  calcPriceConfig?: PriceRates | string;
  vxCaption?: { parentId?: string };
}

/** A class as it is saved. */
interface ClassForm {
  id?: number | string;
  ver?: number;
  name: string;
  rem: string;
  /** "1" or "0". */
  flag?: number | string;
  parentId?: number | string;
  calcPriceConfig?: PriceRates;
}

function classForm({ id, ver, name, rem = '', flag, parentId, ...detail }: ClassDetail): ClassForm {
  const config = detail.calcPriceConfig || undefined;
  const calcPriceConfig = typeof config === 'string' ? JSON.parse(config) : config;
  return { id, ver, name, rem, flag: String(flag), parentId, calcPriceConfig };
}

/** What was saved is saved: a synchronisation that fails now is caught up with later. */
export const syncClasses = () => DbSyncSvc.execTask('dres_style_class', true);

const inUse = (nodes: readonly ClassTreeNode[]): ClassTreeNode[] =>
  nodes
    .filter(({ isUse }) => isUse)
    .map((node) => (node.child ? { ...node, child: inUse(node.child) } : node));

/** The goods classes of the unit as a tree, and the one that is being edited. */
export class CategoryStore {
  list: ClassTreeNode[] = [];
  /** The classes without those below them. */
  parents: ClassOption[] = [];
  refreshing = false;
  /** 0 lists stopped classes too. */
  flag = 1;

  /** "" for a new class. */
  categoryId: number | string = '';
  categoryName = '';
  rem = '';
  /** "1" while the edited class is in use, else "0". */
  flags: string | number = '1';
  parentsId?: number | string = undefined;
  priceRatio?: PriceRates = undefined;
  detail?: ClassDetail = undefined;
  private savedContent = '';

  private readonly treeReads = new NewestRequest();
  private readonly record = new SharedRecord<ClassForm, ServerResponse>({
    send: (form, hashKey) => GoodsCategoryApi.saveCategory({ jsonParam: form, hashKey }),
    readAnew: () => this.readAnew(),
    textOf: fieldTexts(
      { name: 'className', rem: 'remark' },
      { parentId: 'classParent', calcPriceConfig: 'priceCalScale' },
    ),
  });
  private wasAsked = false;

  constructor() {
    makeAutoObservable<CategoryStore, 'treeReads' | 'record' | 'wasAsked'>(
      this,
      { list: observableRef, treeReads: false, record: false, wasAsked: false },
      { autoBind: true },
    );
  }

  /** Whoever reads it first has it loaded. A unit without classes isn't asked again and again. */
  get categoryList(): ClassTreeNode[] {
    if (!this.list.length && !this.wasAsked) {
      this.wasAsked = true;
      queueMicrotask(this.getCategoryTree);
    }
    return this.list;
  }

  getJsonParam() {
    return { ...(this.flag === 1 && { flag: 1 }), orderBy: 'showOrder,id desc' };
  }

  /** Rejects never: a failure is shown, and the list keeps what it has. */
  async getCategoryTree() {
    await this.loadTree().catch(showError);
  }

  /** Whoever shows stopped classes ends it again: the next reader is offered those in use. */
  showStopped(isShown: boolean) {
    if (isShown === (this.flag === 0)) return;
    this.flag = isShown ? 0 : 1;
    this.list = isShown ? this.list : inUse(this.list);
    this.getCategoryTree();
  }

  /** For those who choose: what the device knows is there at once, and serves without a network. */
  async openForChoice(withStopped = false) {
    this.flag = withStopped ? 0 : 1;
    if (!this.list.length) {
      const isSameSession = captureSession();
      const known = await readLocalClassTree(this.flag === 1).catch(() => []);
      runInAction(() => {
        if (isSameSession() && !this.list.length) this.list = getTreeList(known, '');
      });
    }
    await this.loadTree().catch((error) => {
      if (!this.list.length) showError(error);
    });
  }

  async getParentsCategoryList() {
    const isSameSession = captureSession();
    this.refreshing = true;
    try {
      const { data } = await GoodsCategoryApi.queryClassTree({ wrapper: true, includeSubs: false });
      runInAction(() => {
        if (isSameSession()) this.parents = data.options;
      });
    } catch (error) {
      showError(error);
    } finally {
      runInAction(() => {
        this.refreshing = false;
      });
    }
  }

  private async readDetail(): Promise<ClassDetail> {
    const { categoryId: id } = this;
    const { data } = await GoodsCategoryApi.getCategoryDetail({ id, wrapper: true });
    return { ...data, id: Number(id) };
  }

  async getCategoryDetail(callback?: (detail: ClassDetail) => void) {
    const { categoryId } = this;
    const isSameSession = captureSession();
    try {
      const data = await this.readDetail();
      // Meanwhile another class may be open in the editor.
      if (categoryId !== this.categoryId || !isSameSession()) return;
      runInAction(() => {
        this.detail = data;
        callback?.(data);
      });
    } catch (error) {
      showError(error);
    }
  }

  /** Begins with an empty class, or with the details of the one that is to be changed. */
  async openEditor(id: number | string = '') {
    this.categoryId = id;
    this.record.opened();
    this.clearEditor();
    this.savedContent = this.editedContent;
    if (id === '') return;
    await this.getCategoryDetail((detail) => {
      const { name, rem, parentId, flag, calcPriceConfig } = classForm(detail);
      Object.assign(this, { categoryName: name, rem, parentsId: parentId, flags: flag });
      this.setPriceRatio(calcPriceConfig);
      this.savedContent = this.editedContent;
      this.record.opened(this.form);
    });
  }

  private async readAnew() {
    return classForm(await this.readDetail());
  }

  private get form(): ClassForm {
    const { categoryId, categoryName, parentsId, rem, priceRatio, flags, detail } = this;
    const saved = categoryId !== '' && { id: categoryId, ver: detail?.ver, flag: flags };
    return { name: categoryName, parentId: parentsId, rem, calcPriceConfig: priceRatio, ...saved };
  }

  /** Nothing that wasn't loaded can be saved. */
  get isEditorReady() {
    return this.categoryId === '' || String(this.detail?.id) === String(this.categoryId);
  }

  get hasUnsavedClass() {
    return this.editedContent !== this.savedContent;
  }

  private get editedContent() {
    const { categoryName, rem, parentsId, priceRatio } = this;
    return JSON.stringify([categoryName, rem, parentsId, priceRatio]);
  }

  clearEditor() {
    Object.assign(this, { categoryName: '', rem: '', flags: '1', detail: undefined });
    this.parentsId = undefined;
    this.setPriceRatio();
    this.savedContent = this.editedContent;
  }

  /** Takes the edited class into use or stops it, at once. */
  async switchClass(isInUse: boolean) {
    const before = this.flags;
    const request = isInUse ? GoodsCategoryApi.enableCategory : GoodsCategoryApi.disableCategory;
    this.flags = isInUse ? '1' : '0';
    Toast.loading();
    try {
      await request({ id: this.categoryId });
      Toast.success(t(isInUse ? 'openSuccess' : 'stopSuccess'));
    } catch (error) {
      Toast.dismiss();
      showError(error);
      runInAction(() => {
        this.flags = before;
      });
      // Perhaps only the answer was lost.
      loadInBackground(() => this.loadTree());
      return;
    }
    syncClasses();
    this.getCategoryTree();
  }

  setPriceRatio(config?: PriceRates) {
    this.priceRatio = config;
  }

  async saveCategory(onSaved?: () => void) {
    Toast.loading();
    try {
      const { msg } = await this.record.save(this.form);
      runInAction(() => {
        this.savedContent = this.editedContent;
      });
      Toast.success(msg ?? '');
    } catch (error) {
      Toast.dismiss();
      showError(error);
      return;
    }
    syncClasses();
    this.getCategoryTree();
    onSaved?.();
  }

  moveClass(node: ClassTreeNode, move: SortMove) {
    // A tree that is still on its way would undo it.
    this.treeReads.drop();
    this.refreshing = false;
    this.list = moveClass(this.list, node, move);
  }

  /** Rejects with the error to show; the moved order stays, to be saved again or given up. */
  async saveOrder() {
    await withLoading(() => GoodsCategoryApi.saveClassOrder({ jsonParam: showOrders(this.list) }));
    syncClasses();
  }

  endSession() {
    this.treeReads.drop();
    this.list = [];
    this.wasAsked = false;
  }

  async loadTree() {
    this.wasAsked = true;
    this.refreshing = true;
    const form = { wrapper: true, includeSubs: true, jsonParam: this.getJsonParam() };
    try {
      await this.treeReads.apply(GoodsCategoryApi.queryClassTree(form), ({ data }) => {
        this.list = getTreeList(data.options, '');
      });
    } finally {
      runInAction(() => {
        this.refreshing = this.treeReads.isRunning;
      });
    }
  }
}
