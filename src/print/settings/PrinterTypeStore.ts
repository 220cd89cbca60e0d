import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { stores } from '../../core/stores';
import { PrintApi, type PrinterType } from '../PrintApi';

const ALL_TYPES = 2;

/** The types of printers that the maker knows. */
export class PrinterTypeStore {
  allPrinterTypes: PrinterType[] = [];
  /** Offers only types of this connection. */
  connectType?: number = undefined;

  constructor() {
    makeAutoObservable(this, { allPrinterTypes: observableRef });
  }

  get dataSource(): PrinterType[] {
    const { connectType } = this;
    return this.allPrinterTypes.filter(
      (type) => connectType === undefined || type.connectType === connectType,
    );
  }

  /** The type of the printer that has this code; its maker knows it. */
  async typeOf(code: string): Promise<PrinterType | undefined> {
    const sn = stores.userStore.user?.uniCode;
    const { data } = await PrintApi.identifyPrinter({ printerMac: code, sn });
    return this.dataSource.find(({ id }) => id === Number(data?.printerType));
  }

  async load() {
    const { data } = await PrintApi.fetchPrinterTypes({ jsonParam: { type: ALL_TYPES } });
    runInAction(() => {
      this.allPrinterTypes = data.rows ?? [];
    });
  }
}
