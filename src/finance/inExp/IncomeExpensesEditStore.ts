import { makeAutoObservable, runInAction } from 'mobx';
import { GoodsPictures } from '../../goods/editor/images/GoodsPictures';
import { IncomeEditStore } from './IncomeEditStore';
import { InExpType } from './InExpType';

function newPages() {
  const pictures = new GoodsPictures();
  return {
    [InExpType.INCOME]: new IncomeEditStore(InExpType.INCOME, pictures),
    [InExpType.EXPENSES]: new IncomeEditStore(InExpType.EXPENSES, pictures),
  };
}

/** The editor's two pages. Who turns to the other one finds there what he has typed. */
export class IncomeExpensesEditStore {
  /** What a shop earns besides its sales is rare. */
  inExpType: InExpType = InExpType.EXPENSES;
  pages = newPages();

  constructor() {
    makeAutoObservable(this);
  }

  dealInExpType(inExpType: InExpType) {
    this.pages[inExpType].takeOver(this.page);
    this.inExpType = inExpType;
  }

  get page() {
    return this.pages[this.inExpType];
  }

  async save() {
    const { page } = this;
    for (const other of Object.values(this.pages)) if (other !== page) await other.giveWay();
    await page.save();
    runInAction(() => {
      this.pages = newPages();
    });
  }

  /** Rejects with a word for whoever lost the answer to the last one. */
  async checkFormer() {
    for (const page of Object.values(this.pages)) await page.checkFormer();
  }

  dispose() {
    this.page.pictures.disposeGoodsImageUploads();
  }
}
