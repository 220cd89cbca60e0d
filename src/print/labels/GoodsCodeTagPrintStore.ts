import { computed, makeObservable, observableRef, runInAction } from 'mobx';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { loadInBackground } from '../../core/loading/loadAgain';
import { stores } from '../../core/stores';
import { operation } from '../../net/operation';
import { type CodeTemplate, findCodeTemplates } from '../labelTemplates';

const startUsing = operation('vx-printer-usePZMTemplate');

/** The templates for labels of goods codes, one of which the shop prints by. */
export class GoodsCodeTagPrintStore extends ListBaseStore<CodeTemplate> {
  private chosen?: CodeTemplate = undefined;

  constructor() {
    super();
    makeObservable<GoodsCodeTagPrintStore, 'chosen'>(this, {
      chosen: observableRef,
      currentTemplate: computed,
      showsGoodsCodeTemplates: computed,
    });
  }

  get currentTemplate(): CodeTemplate | undefined {
    const id = stores.commonStore.pzCodeTemplateId;
    return this.chosen?.id === id ? this.chosen : this.dataSource.find((row) => row.id === id);
  }

  get showsGoodsCodeTemplates() {
    return this.dataSource;
  }

  override executeRequest(jsonParam: ListParams) {
    return findCodeTemplates({ jsonParam });
  }

  /** It may stand on a page of the list that isn't loaded yet. */
  async loadCurrent() {
    const id = stores.commonStore.pzCodeTemplateId;
    if (!id) return;
    const { data } = await findCodeTemplates({ jsonParam: { id } });
    runInAction(() => {
      this.chosen = data.rows?.[0];
    });
  }

  /** After a change of the templates: what labels look like, and whether there are any. */
  async readAnew() {
    await Promise.all([this.reload(), this.loadCurrent()]);
  }

  /** From then on labels follow the shop's own templates again. */
  async stopUsing() {
    await startUsing({ jsonParam: { id: 0 } });
    await loadInBackground(() => stores.commonStore.fetchGoodsCodeSetting());
  }

  async startUsing(template: CodeTemplate) {
    await startUsing({ jsonParam: { id: template.id } });
    await loadInBackground(() => stores.commonStore.fetchGoodsCodeSetting());
    runInAction(() => {
      this.chosen = template;
    });
  }
}
