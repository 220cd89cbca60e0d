import { action, makeObservable, observable } from 'mobx';
import {
  ListBaseStore,
  type ListParams,
  type ListResponse,
} from '../../components/list/ListBaseStore';
import { newHashKey } from '../../core/saving/newHashKey';
import { SaveKey } from '../../core/saving/SaveKey';
import { searchFor } from '../../core/texts/searchable';
import { categoryDict, type InExpType } from './InExpType';
import { type InExpCategory, incomeExpenseApi } from './incomeExpenseApi';

/** The categories of one kind. */
export class IncomeExpensesTypeStore extends ListBaseStore<InExpCategory> {
  searchKeyword = '';
  showDisable = false;
  private readonly saveKey = new SaveKey();

  constructor(readonly inExpType: InExpType) {
    super();
    makeObservable(this, {
      searchKeyword: observable,
      showDisable: observable,
      setSearchKeyword: action,
      toggleStopped: action,
    });
  }

  setSearchKeyword(text: string) {
    this.searchKeyword = text;
  }

  toggleStopped() {
    this.showDisable = !this.showDisable;
  }

  private get typeId() {
    return categoryDict(this.inExpType);
  }

  override formData(): ListParams {
    const { typeId, searchKeyword, showDisable } = this;
    const searchToken = searchKeyword.trim();
    return {
      ...(searchToken && { pageSize: 0 }),
      jsonParam: { typeId, ...(searchToken && { searchToken }), ...(!showDisable && { flag: 1 }) },
    };
  }

  async executeRequest(params: ListParams) {
    const { data, ...reply } = await incomeExpenseApi.listCategories(params);
    // Not every server searches them.
    const isFound = searchFor(params.jsonParam.searchToken);
    const rows = data.rows?.filter(({ codeName, namepy }) => isFound(codeName, namepy));
    return { ...reply, data: { ...data, rows } };
  }

  /** What was saved without an answer is on the list by now: the next entry doesn't correct it. */
  override dealResponse(response: ListResponse<InExpCategory>, isRefresh: boolean) {
    super.dealResponse(response, isRefresh);
    this.saveKey.done();
  }

  /** Gives the new category with the code that bills need, if it can be read. */
  async addType(codeName: string) {
    const { typeId } = this;
    const saved = await this.saveKey.save((hashKey, id) =>
      incomeExpenseApi.saveCategory({ jsonParam: { typeId, codeName, props: '', hashKey, id } }),
    );
    const listed = await incomeExpenseApi
      .listCategories({ jsonParam: { typeId }, pageSize: 0 })
      .catch(() => undefined);
    const isSaved = (row: InExpCategory) =>
      saved.data?.val ? row.id === saved.data.val : row.codeName === codeName;
    return listed?.data.rows?.find(isSaved);
  }

  renameType(id: number, codeName: string) {
    const { typeId } = this;
    // Each name counts, whatever became of the one before.
    const hashKey = newHashKey();
    return incomeExpenseApi.saveCategory({
      jsonParam: { id, typeId, codeName, props: '', hashKey },
    });
  }

  stopType = (id: number) => incomeExpenseApi.disableCategory({ id });

  useType = (id: number) => incomeExpenseApi.enableCategory({ id });
}
