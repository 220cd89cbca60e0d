/*
 * Loads the units of the dictionary and offers them, with an empty choice in front, to a list that
 * picks one.
 */
import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { DbSyncCore } from '../../db/DbSyncCore';
import { DictSvc } from '../../db/DictSvc';
import type { DictItem } from '../../db/tables/DictItem';

/** The units from which one is chosen, after the choice of none. */
export class UnitStore {
  dataList: DictItem[] = [];

  constructor() {
    makeAutoObservable(this, { dataList: observableRef });
  }

  get showData() {
    const named = this.dataList.filter(({ codeName }) => codeName);
    return [{ name: '', codeValue: 0 }, ...named.map((item) => ({ ...item, name: item.codeName }))];
  }

  async loadData() {
    const units = await DictSvc.getUnitItems();
    runInAction(() => {
      this.dataList = units;
    });
  }

  /**
   * Reads the units again only after sc_dict has been synced; when the sync fails, the list stays
   * as it was.
   */
  syncUnitList() {
    DbSyncCore.syncDataWithType('sc_dict').then(
      () => this.loadData(),
      () => undefined,
    );
  }
}
