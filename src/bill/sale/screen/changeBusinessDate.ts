import { runInAction } from 'mobx';
import { AppAlert } from '../../../components/popup/AppAlert';
import { withLoading } from '../../../components/popup/withLoading';
import { DateUtl } from '../../../core/numbers/DateUtl';
import { t } from '../../../core/texts/i18n';
import type { SaleEditor } from './SaleEditor';

type Editor = Pick<SaleEditor, 'store' | 'readOffers'>;

/** Promotions hold for today only. */
async function followDate(editor: Editor) {
  const { store } = editor;
  if (store.isOfToday) {
    await editor.readOffers();
  } else {
    const { promotions, prices } = store;
    if (promotions.timeLimitedLines.size) AppAlert.alert(t('dateChangeAndCheckPrice'));
    prices.keepUsual(() => promotions.end());
  }
  store.promotions.match();
}

/** Dates the sale, with the promotions that hold on that day. What somebody priced himself stays. */
export async function setDate(editor: Editor, date: string) {
  const { store } = editor;
  runInAction(() => {
    store.date = date;
  });
  if (!store.isOrder) await withLoading(() => followDate(editor));
}

export async function changeBusinessDate(editor: Editor, picked: Date) {
  const { store } = editor;
  const date = DateUtl.dateStr(picked);
  if (date === store.date) return;
  store.tracking.trackSaleFeatureApply('business_date', 'manual');
  await setDate(editor, date);
}
