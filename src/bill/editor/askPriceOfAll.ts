import { runInAction } from 'mobx';
import { AppAlert } from '../../components/popup/AppAlert';
import { plus } from '../../core/numbers/DecimalMath';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { listed } from '../../core/texts/punctuation';
import type { BillDetailItem } from './BillDetailItem';
import type { BillLinesStore } from './BillLinesStore';

const numOf = (lines: readonly BillDetailItem[]) =>
  Math.abs(plus(0, ...lines.map(({ num }) => num)));

function isForAll(picked: readonly BillDetailItem[], present: readonly BillDetailItem[]) {
  const [{ goodsItem, realPrice }, ...others] = picked;
  const { name, colorName, sizeName } = goodsItem;
  const specs = others.length ? [] : [colorName, sizeName];
  const prices = [...new Set(present.map((line) => moneyText(line.roundRealPrice)))];
  const message = t('otherPriceOnBill', {
    name: [name, ...specs].filter(Boolean).join(' '),
    num: numOf(present),
    price: listed(prices),
  });
  const all = { num: numOf([...present, ...picked]), price: moneyText(realPrice) };
  return new Promise<boolean>((resolve) => {
    const onlyAdded = () => resolve(false);
    const buttons = [
      { text: t('priceOfAll', all), onPress: () => resolve(true) },
      { text: t('priceOfAdded', { num: numOf(picked) }), onPress: onlyAdded },
    ];
    AppAlert.alert(t('hint'), message, buttons, { onSuppressed: onlyAdded });
  });
}

/** Somebody has typed another price for more of what is on the bill: he says whether that costs as much from now on. */
export async function askPriceOfAll(bill: BillLinesStore, picked: readonly BillDetailItem[]) {
  const asked = new Map<string, BillDetailItem[]>();
  for (const line of picked.filter((one) => bill.linesPricedOtherwise(one).length)) {
    const { goodsItem, realPrice, num } = line;
    const key = [goodsItem.spuID, realPrice, num < 0].join();
    asked.set(key, [...(asked.get(key) ?? []), line]);
  }
  for (const lines of asked.values()) {
    const present = [...new Set(lines.flatMap((line) => bill.linesPricedOtherwise(line)))];
    if (!(await isForAll(lines, present))) continue;
    runInAction(() => {
      for (const line of present) line.costLike(lines[0]);
    });
  }
}
