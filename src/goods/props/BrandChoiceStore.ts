/*
 * Loads brands from the dictionary and offers them as choices, with the nameless one first. A
 * search replaces the whole list, while a synchronisation fetches the dictionary before it loads
 * all brands again.
 */
import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { DbSyncCore } from '../../db/DbSyncCore';
import { DictSvc } from '../../db/DictSvc';
import type { DictItem } from '../../db/tables/DictItem';

const toChoice = ({ codeName, codeValue, props }: DictItem) => ({
  name: codeName,
  codeValue,
  props,
});

/** The brands from which one is chosen; one without a name stands for none. */
export class BrandChoiceStore {
  dataList: DictItem[] = [];

  constructor() {
    makeAutoObservable(this, { dataList: observableRef });
  }

  get showData() {
    const named = this.dataList.filter(({ codeName }) => codeName).map(toChoice);
    // Of several nameless brands the last one counts, and the others are left out.
    const nameless = this.dataList.findLast(({ codeName }) => !codeName);
    return nameless ? [{ name: '', codeValue: nameless.codeValue }, ...named] : named;
  }

  async loadData(searchKey: string) {
    const brands = await DictSvc.getBrandItems(searchKey);
    runInAction(() => {
      this.dataList = brands;
    });
  }

  async syncBrandList(done: (isSynced: boolean, message?: string) => void) {
    try {
      await DbSyncCore.syncDataWithType('sc_dict');
      await this.loadData('');
      done(true);
    } catch (error) {
      // A failure of either step is told through `done`, and the list stays as it was.
      done(false, (error as Error).message);
    }
  }
}
