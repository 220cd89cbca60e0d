import { makeAutoObservable, runInAction } from 'mobx';
import { IncomeEditStore } from './IncomeEditStore';
import { InExpType } from './InExpType';

/** The editor's two pages; each keeps what was entered while the other one is on show. */
export class IncomeExpensesEditStore {
  inExpType: InExpType = InExpType.INCOME;
  pages = {
    [InExpType.INCOME]: new IncomeEditStore(InExpType.INCOME),
    [InExpType.EXPENSES]: new IncomeEditStore(InExpType.EXPENSES),
  };

  constructor() {
    makeAutoObservable(this);
  }

  dealInExpType(inExpType: InExpType) {
    this.inExpType = inExpType;
  }

  get page() {
    return this.pages[this.inExpType];
  }

  get hasChanges() {
    return Object.values(this.pages).some((page) => page.hasChanges);
  }

  /** Gives whether all is saved: the other page may still hold something, and comes on show then. */
  async save() {
    const { inExpType } = this;
    await this.pages[inExpType].save();
    runInAction(() => {
      this.pages[inExpType] = new IncomeEditStore(inExpType);
      const open = Object.values(this.pages).find((page) => page.hasChanges);
      if (open) this.inExpType = open.inExpType;
    });
    return !this.hasChanges;
  }

  /** Rejects with a word for whoever lost the answer to the last one. */
  async checkFormer() {
    for (const page of Object.values(this.pages)) await page.checkFormer();
  }

  dispose() {
    for (const { pictures } of Object.values(this.pages)) pictures.disposeGoodsImageUploads();
  }
}
