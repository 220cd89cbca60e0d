import { AppAlert } from '../../components/popup/AppAlert';
import { withLoading } from '../../components/popup/withLoading';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { captioned, listed } from '../../core/texts/punctuation';
import type { BillDetailItem } from '../editor/BillDetailItem';
import type { CoreBillEditorStore } from '../editor/CoreBillEditorStore';

/** A line in a warning: `codeTitle` says why it is named. */
export function describeLine({ goodsItem }: BillDetailItem, codeTitle: string) {
  const { spec1, spec2 } = stores.commonStore;
  const { name, code, colorName = '', sizeName = '' } = goodsItem;
  return listed(
    [
      ...(name ? [name] : []),
      captioned(codeTitle, code, ':'),
      captioned(spec1.name, colorName, ':'),
      captioned(spec2.name, sizeName, ':'),
    ],
    '，',
  );
}

/** Answers whether the bill goes on; where it may not, the user can only take note. */
export function warnOfLines(message: string, lines: string[], canContinue: boolean) {
  return new Promise<boolean>((resolve) => {
    const stop = () => resolve(false);
    const buttons = canContinue
      ? [
          { text: t('cancel'), onPress: stop },
          { text: t('continue'), onPress: () => resolve(true) },
        ]
      : [{ onPress: stop }];
    AppAlert.alert(t('hint'), [message, ...lines].join('\n'), buttons, { onSuppressed: stop });
  });
}

interface WithReturns extends CoreBillEditorStore {
  /** Each line goes back to the supplier of its goods. */
  matchesSuppliers?: boolean;
  checkReturnGoodNum(): Promise<BillDetailItem[] | undefined>;
}

/** Goods that go back shouldn't be more than were ever got: asked or refused, as the shop has set it. */
export async function mayReturnSoMuch(store: WithReturns) {
  const { salesCheckBackNum, salesBackMatExpireDaysAllowInput } = stores.commonStore;
  const hasReturns = store.detailItems.some(({ num }) => num < 0);
  const hasParty = store.customer || store.matchesSuppliers;
  if (!salesCheckBackNum || !hasParty || !hasReturns) return true;
  const lines = await withLoading(() => store.checkReturnGoodNum());
  if (!lines) return true;
  const texts = lines.map((line) =>
    listed(
      [
        describeLine(line, t('dress_code')),
        captioned(t('getGoodsNumber'), line.goodsItem.soldNum ?? 0, ':'),
      ],
      '，',
    ),
  );
  return warnOfLines(t('checkBackNumThanGetNum'), texts, salesBackMatExpireDaysAllowInput);
}
