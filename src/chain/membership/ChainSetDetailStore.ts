/*
 * Asks the server for the chain list narrowed to one code and keeps the matching row in an
 * observable field, which stays undefined until a load succeeds.
 */
import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { t } from '../../core/texts/i18n';
import { type Chain, ChainSvc } from './ChainSvc';

/** One chain, joined or not. */
export class ChainSetDetailStore {
  chainSetDetailModel?: Chain = undefined;

  constructor(readonly chainUniCode: string) {
    makeAutoObservable(this, { chainUniCode: false, chainSetDetailModel: observableRef });
  }

  async load() {
    const { chainUniCode } = this;
    const { data } = await ChainSvc.chains({
      jsonParam: { chainUniCode, pageNo: 1, pageSize: 0 },
    });
    // An empty list, absent rows or a row with another code all end in the error, and the model
    // keeps its former value.
    const chain = data.rows?.find((row) => row.chainUniCode === chainUniCode);
    if (!chain) throw new Error(t('chainNotFound'));
    runInAction(() => {
      this.chainSetDetailModel = chain;
    });
  }
}
