import { AppAlert } from '../../components/popup/AppAlert';
import { t } from '../../core/i18n';
import type { Json } from '../../core/Json';
import { findAnswer } from '../../net/findAnswer';
import type { ServerResponse } from '../../net/NetClient';
import type { PayItem } from '../payment/payItems';
import type { SaveReply } from './BillApiSvc';
import type { BillResult } from './BillResult';
import { goodsKeyOf } from './styleMap';

/** A bill as it went out. It is kept with the draft until the server has answered. */
export interface SentBill {
  /** These name the save to the server. */
  hashKey: string;
  id?: number;
  ver?: number;
  content: BillContent;
  /** What its success page shows, but for the server's answer. */
  result: BillResult;
  onlineMoney: number;
  payAccounts: PayItem[];
}

type BillContent = ReturnType<typeof contentOf>;

/**
 * What a cashier decides in the editor, by the names of the parts. Payment and favours don't belong to
 * it: they are worked out anew each time that the payment opens.
 */
export function contentOf({ main, details = [] }: Json) {
  const goods = details.map((line: Json) =>
    [goodsKeyOf(line), line.num, line.realPrice, line.typeId ?? 0].join(),
  );
  return {
    goods: goods.sort().join(';'),
    customer: String(main.compId || main.otherShopId || 0),
    salesperson: String(main.ownerIds || main.ownerId || 0),
    businessTime: String(main.proDate),
  };
}

const PARTS = ['goods', 'customer', 'salesperson', 'businessTime'] as const;

function asksForUpdate(billNo: string, parts: string[]) {
  return new Promise<boolean>((resolve, reject) => {
    const message = t('savedBeforeChange', { billNo, parts: parts.join('、') });
    const buttons = [
      { text: t('keepSavedBill'), onPress: () => resolve(false) },
      { text: t('updateSavedBill'), onPress: () => resolve(true) },
    ];
    const onSuppressed = () => reject(new Error(''));
    AppAlert.alert(t('hint'), message, buttons, { onSuppressed });
  });
}

/**
 * What became of a save that nobody answered. Where the bill was changed since, the user says whether
 * the saved one is to follow.
 */
export async function fateOf(
  sent: SentBill,
  form: Json,
): Promise<{ answer: ServerResponse<SaveReply>; isToUpdate: boolean } | undefined> {
  const answer = await findAnswer(sent);
  if (!answer) return undefined;
  const now = contentOf(form);
  const changed = PARTS.filter((part) => now[part] !== sent.content[part]);
  const isToUpdate =
    changed.length > 0 &&
    (await asksForUpdate(
      answer.data.billNo,
      changed.map((part) => t(part)),
    ));
  return { answer, isToUpdate };
}
